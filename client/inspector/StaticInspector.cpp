/*
 * Asks for the name of a type until one is found, then shows the static members of this type and
 * below them the properties that were added by name. The chosen type and the list of names belong
 * together: the names are looked up in that type in each pass.
 */
#include "client/inspector/StaticInspector.h"

#include <algorithm>

#include "client/inspector/DrawData.h"
#include "client/inspector/MemberDrawer.h"
#include "client/inspector/Utility.h"
#include "engine/base/Log.h"

namespace client {

using namespace engine;

void StaticInspector::Draw(MemberDrawer& members) {
    const gui::ScrollView view = Utility::BeginScrollView(staticScrollPos);
    if (!staticType) return ChooseStaticType();
    const gui::Scope scope(0);
    members.Begin(staticType->name);
    {
        const gui::Row row;
        gui::Label(staticType->name, {}, Utility::YelloLabelStyle);
        if (gui::Button("Inspect other", {}, Utility::ButtonStyle)) {
            staticType = nullptr;
            // The names hold for the old type only; Draw uses what FindProperty gives back for
            // them without a test.
            inspect_static_property.clear();
            return;
        }
    }
    members.DrawObject(*staticType, nullptr, 0);
    AddStaticProperty();
    for (auto name = inspect_static_property.begin(); name != inspect_static_property.end(); ++name) {
        const gui::Row row;
        members.DrawProperty(*staticType->FindProperty(*name), nullptr, *staticType, 0, MemberDrawer::NoIndex, true);
        if (!gui::Button("Remove", {.width = 120}, Utility::ButtonStyle)) continue;
        // Erasing makes the iterator invalid, so the loop has to end here. The rows behind it are
        // drawn again in the next pass.
        inspect_static_property.erase(name);
        break;
    }
}

void StaticInspector::ChooseStaticType() {
    {
        const gui::Row row;
        gui::Label("Static Class Name : ", {}, Utility::LabelStyle);
        staticTypeStr = gui::TextField(staticTypeStr, {}, Utility::TextFieldStyle);
    }
    // The button comes first in the condition, so that it is drawn even while the field is empty.
    if (!gui::Button("Inspect", {}, Utility::ButtonStyle) || staticTypeStr.empty()) return;
    staticType = GetTypeFrom(staticTypeStr, false);
    if (!staticType) LogWarning("Cannot find this type.");
}

void StaticInspector::AddStaticProperty() {
    const gui::Row row;
    gui::Label("Add property name : ", {}, Utility::LabelStyle);
    addStaticStr = gui::TextField(addStaticStr, {}, Utility::TextFieldStyle);
    if (!gui::Button("Add", {.width = 120}, Utility::ButtonStyle)) return;
    // Empties the field at once, whether the name is then taken or not.
    const std::string name = std::exchange(addStaticStr, {});
    if (std::ranges::find(inspect_static_property, name) != inspect_static_property.end()) return;
    const Property* property = staticType->FindProperty(name);
    if (property && property->isStatic)
        inspect_static_property.push_back(name);
    else
        LogWarning("Cannot find : " + name);
}

}  // namespace client
