#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <deque>
#include <string>
#include <string_view>

namespace client {

struct FightResourceData {
    std::string Path;
    /// An attack needs it, not only other actions.
    bool IsAttack = false;
};

/// Paths of one kind, each once, in the order in which they came.
class ResourcePaths {
public:
    ResourcePaths() = default;
    ResourcePaths(ResourcePaths&&) = default;
    ResourcePaths& operator=(ResourcePaths&&) = default;

    /// True for a new one.
    bool Add(std::string_view path, bool isAttack);
    void Clear();

    auto begin() const { return mPaths.begin(); }
    auto end() const { return mPaths.end(); }
    std::size_t Count() const { return mPaths.size(); }

private:
    /// A deque never moves its elements: the keys are views of them.
    std::deque<FightResourceData> mPaths;
    boost::unordered_flat_map<std::string_view, FightResourceData*, std::hash<std::string_view>> mPlaces;
};

/// The assets that the fight actions of a character need, so that they can be loaded before the fight.
struct FightResource {
    ResourcePaths EffList;
    ResourcePaths SoundList;
    ResourcePaths CamList;
    ResourcePaths TextureList;
    ResourcePaths CurveList;
    ResourcePaths MaterialList;
    ResourcePaths BulletList;

    void Clear();
};

}  // namespace client
