/*
 * Walks the tree below a map node once at the start, writes the bindings it meets into two strings
 * of "name,path|" records, and hands each string to a script function.
 */
#include "client/world/WorldMapInit.h"

#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/ui/binding/LuaBindData.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// The path of a node's binding without its beginning; a node without one is left out.
std::string Record(const engine::Node& node, const std::string& name, std::string_view beginning) {
    const auto cell = node.Get<LuaBindCell>();
    if (cell) return name + "," + Without(cell->luaValuePath, beginning) + "|";
    Logger::Error("{0} on the map has no LuaBindCell", node.Path());
    return {};
}

}  // namespace

std::string Without(std::string text, std::string_view part) {
    // Takes out every occurrence, not only one at the beginning.
    engine::ReplaceAll(text, part, "");
    return text;
}

std::string WorldMapInit::PointRecord(const std::string& name, const engine::Node& point) {
    // The place is relative to the point's parent, not to the world.
    const glm::vec3 place = point.LocalPosition();
    return name + "," + engine::ToText(place.x) + "," + engine::ToText(place.y) + "," + engine::ToText(place.z) + "|";
}

void WorldMapInit::Collect(const engine::Node& node, Records& records) {
    for (const auto& child : node.Children()) {
        // The parent's name decides, and its children are recorded: below "Point", a child
        // "ButtonPt3" bound to "DB_ShowPoint/a" adds "3,a|".
        if (node.Name().find("Path") != std::string::npos)
            records.chapters += Record(*child, child->Name(), "DB_ShowPath/");
        if (node.Name() == "Point")
            records.points += Record(*child, Without(child->Name(), "ButtonPt"), "DB_ShowPoint/");
        Collect(*child, records);
    }
}

void WorldMapInit::OnStart() {
    Records records;
    if (worldObj)
        Collect(*worldObj, records);
    else
        Logger::Error("The WorldMapInit on {0} has no worldObj", GetNode().Name());
    // Without a worldObj both functions are still called, with empty strings.
    TarvoLua::instance().CallLua("MainStory.ChapterMainData", records.chapters);
    TarvoLua::instance().CallLua("MainStory.PointBindInit", records.points);
}

}  // namespace client
