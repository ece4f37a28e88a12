/*
 * Shows the watched properties of nodes in a scroll view half a screen high and lets them be
 * edited. Draw passes over nodes and components that are gone. For each remaining name,
 * DrawWatched finds the property in the type's description, reads it into a temporary value, and
 * stores that value again if the MemberDrawer hands it back.
 */
#include "client/inspector/WatchList.h"

#include "client/inspector/MemberDrawer.h"
#include "client/inspector/Utility.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/render/RenderDevice.h"

namespace client {

using namespace engine;

namespace {

constexpr float TitleWidth = 200;

void DrawWatched(const Node& node, Component& component, const std::string& name, MemberDrawer& members) {
    const TypeInfo* type = Types::All().Of(component);
    const std::string typeName(type ? type->SimpleName() : "");
    const gui::Scope scope(component.Id());
    members.Begin(ToText(std::int64_t{component.Id()}));
    // What a getter, the drawer or a setter throws ends here, so one failing property doesn't keep
    // the others from being drawn.
    try {
        const Property* property = type ? type->FindProperty(name) : nullptr;
        // Thrown before the getter is called, so a secret value isn't even read.
        if (!property || property->IsSecret(&component)) throw std::invalid_argument("There is no such property.");
        const auto value = NewValue(*property->type);
        property->get(&component, value.get());
        const std::string title = Format("{0}.{1}.{2}", {node.Name(), typeName, name});
        const bool isHandedBack = members.DrawPropertyOrField(title, *property->type, value.get(), type, 0,
                                                              MemberDrawer::NoIndex, TitleWidth);
        if (isHandedBack && property->set) property->set(&component, value.get());
    } catch (...) {
        if (Utility::DebugFlag())
            LogError(Format("Type:{0} property:{1} throw errores:{2}", {typeName, name, CaughtText()}));
    }
}

}  // namespace

void WatchList::Draw(const Array<WatchData>& watchDatas, MemberDrawer& members) {
    // Named so that it lasts through the loop; a temporary would be gone before the first row.
    const gui::ScrollView view =
        Utility::BeginScrollView(watchScrollPos, {.height = static_cast<float>(ScreenSize().y) / 2});
    for (const WatchData& data : watchDatas)
        for (const ComponentData& watched : data.components)
            if (data.targetObject && watched.component)
                for (const std::string& name : watched.propertyNames)
                    DrawWatched(*data.targetObject, *watched.component, name, members);
}

}  // namespace client
