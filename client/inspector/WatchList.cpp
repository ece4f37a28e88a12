#include <algorithm>

#include "client/inspector/Collections.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/inspector/Utility.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/render/RenderDevice.h"

namespace client {

using namespace engine;

bool WatchData::HasComponent(Ref<Component> com) const {
    return std::ranges::find(components, com, &ComponentData::component) != components.end();
}

ComponentData& WatchData::Get(Ref<Component> com) {
    const auto found = std::ranges::find(components, com, &ComponentData::component);
    return found != components.end() ? *found : components.emplace_back(ComponentData{com, {}});
}

void WatchData::Trim() {
    for (ComponentData& data : components) std::erase(data.propertyNames, "");
    std::erase_if(components, [](const ComponentData& data) { return data.propertyNames.empty(); });
}

bool RuntimeHierarchy::AddProperty(Ref<Node> target, Ref<Component> component, const std::string& propertyName) {
    std::vector<std::string>& names = Get(target).Get(component).propertyNames;
    try {
        const TypeInfo* type = Types::All().Of(*component);
        const Property* property = type ? type->FindProperty(propertyName) : nullptr;
        if (!property || !property->isPublic || property->isObsolete || property->IsSecret(&*component)) return false;
        if (std::ranges::find(names, propertyName) != names.end()) return false;
        names.push_back(propertyName);
        return true;
    } catch (...) {
        LogError(CaughtText());
        return false;
    }
}

WatchData& RuntimeHierarchy::Get(Ref<Node> target) {
    for (std::size_t i = watchDatas.size(); i-- > 0;)
        if (watchDatas[i].targetObject == target) return watchDatas[i];
    watchDatas = Insert(watchDatas, {target, {}}, watchDatas.size());
    return watchDatas[watchDatas.size() - 1];
}

void RuntimeHierarchy::RemoveAtWatchData(int index) {
    watchDatas = RemoveAt(watchDatas, static_cast<std::size_t>(index));
}

void RuntimeHierarchy::TrimWatchData() {
    std::vector<std::size_t> dropped;
    for (std::size_t i = 0; i < watchDatas.size(); ++i) {
        watchDatas[i].Trim();
        if (!watchDatas[i].targetObject || watchDatas[i].components.empty()) dropped.push_back(i);
    }
    watchDatas = RemoveFrom(watchDatas, dropped);
}

void RuntimeHierarchy::DrawWatchList() {
    const gui::ScrollView view =
        Utility::BeginScrollView(watchScrollPos, {.height = static_cast<float>(ScreenSize().y) / 2});
    for (const WatchData& data : watchDatas)
        for (const ComponentData& watched : data.components)
            if (data.targetObject && watched.component)
                for (const std::string& name : watched.propertyNames)
                    DrawWatched(*data.targetObject, *watched.component, name);
}

void RuntimeHierarchy::DrawWatched(const Node& node, Component& component, const std::string& name) {
    const TypeInfo* type = Types::All().Of(component);
    const std::string typeName(type ? type->SimpleName() : "");
    const gui::Scope scope(component.Id());
    drawnPath = ToText(std::int64_t{component.Id()});
    try {
        const Property* property = type ? type->FindProperty(name) : nullptr;
        if (!property || property->IsSecret(&component)) throw std::invalid_argument("There is no such property.");
        const auto value = NewValue(*property->type);
        property->get(&component, value.get());
        const std::string title = Format("{0}.{1}.{2}", {node.Name(), typeName, name});
        if (DrawPropertyOrField(title, *property->type, value.get(), type, 0, -1, 200) && property->set)
            property->set(&component, value.get());
    } catch (...) {
        if (Utility::DebugFlag())
            LogError(Format("Type:{0} property:{1} throw errores:{2}", {typeName, name, CaughtText()}));
    }
}

void RuntimeHierarchy::AddComponentWindow() {
    {
        const gui::Row row;
        gui::Label("Component Name : ", {}, Utility::LabelStyle);
        addComponentStr = gui::TextField(addComponentStr, {}, Utility::TextFieldStyle);
    }
    if (gui::Button("Add Component", {}, Utility::ButtonStyle) && !addComponentStr.empty()) AddNamedComponent();
    constexpr float Edge = 8;
    const Rect window = gui::WindowPlace();
    const float height = gui::ControlHeight(Utility::ButtonStyle);
    const Rect end{Edge, window.height - Edge - height, window.width - 2 * Edge, height};
    if (gui::Button("Close", {.at = end}, Utility::ButtonStyle)) addComponentTarget = nullptr;
}

void RuntimeHierarchy::AddNamedComponent() {
    const TypeInfo* type = GetTypeFrom(addComponentStr, TypeOrigin::Game, true);
    if (!type) type = GetTypeFrom(addComponentStr, TypeOrigin::Engine, true);
    if (!type) return LogWarning("Cannot find this component.");
    try {
        if (!addComponentTarget->Add(*type)) LogWarning(type->name + " cannot be made here.");
    } catch (...) {
        LogWarning(CaughtText());
    }
}

}  // namespace client
