#pragma once

#include <array>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace client {

struct FightResourceData {
    std::string Path;
    /// An attack needs it, not only other actions.
    bool IsAttack = false;
};

/// Paths of one kind, each once, in the order in which they came.
class ResourcePaths {
public:
    void Add(std::string_view path, bool isAttack);
    void Clear();

    auto begin() const { return mPaths.begin(); }
    auto end() const { return mPaths.end(); }
    std::size_t Count() const { return mPaths.size(); }

private:
    std::vector<FightResourceData> mPaths;
    std::unordered_map<std::string, std::size_t> mPlaces;
};

/// What the fight actions of a character need, so that it can be loaded before the fight.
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
