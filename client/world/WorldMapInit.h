#pragma once

#include <string>

#include "engine/object/Component.h"

namespace client {

/// Tells the scripts, when a map opens, to which of their values its chapters and points are bound.
class WorldMapInit : public engine::Component {
public:
    /// Chapters stand below nodes with "Path" in their names, points below those named "Point".
    engine::Ref<engine::Node> worldObj;

    /// How scripts are told of a point: "7,1,2.5,-3|".
    static std::string PointRecord(const std::string& name, const engine::Node& point);

protected:
    void OnStart() override;

private:
    struct Records {
        std::string chapters, points;
    };
    static void Collect(const engine::Node& node, Records& records);

    BOOST_DESCRIBE_CLASS(WorldMapInit, (Component), (worldObj), (), ())
};

/// The text without all places where the part stands.
std::string Without(std::string text, std::string_view part);

}  // namespace client
