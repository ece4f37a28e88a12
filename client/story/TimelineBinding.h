#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Says which tracks of a cut-scene act on objects of the scene: each track of the first list on the object at the same
/// place of the second.
class TimelineBinding : public engine::Component {
public:
    std::vector<std::string> SceneObjTracks;
    std::vector<std::string> SceneObjNames;

    /// The object on which a track acts; empty for none. Of equal tracks the last one counts.
    std::string ObjectOf(std::string_view track) const {
        for (std::size_t i = std::min(SceneObjTracks.size(), SceneObjNames.size()); i-- > 0;)
            if (SceneObjTracks[i] == track) return SceneObjNames[i];
        return {};
    }

private:
    BOOST_DESCRIBE_CLASS(TimelineBinding, (Component), (SceneObjTracks, SceneObjNames), (), ())
};

}  // namespace client
