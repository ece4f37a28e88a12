/*
 * Draws a node in immediate mode: its header, its pose, its components and a button for adding
 * one. Draw goes through these from top to bottom, and a component gets rows fixed for its kind,
 * the general list of members and methods, or both. Widgets give back their new value, which is
 * written to the node or component during the pass. What is folded is kept between passes in sets,
 * keyed by class or by component id.
 */
#include "client/inspector/InspectorPanel.h"

#include "client/inspector/AddComponentWindow.h"
#include "client/inspector/ColorViewer.h"
#include "client/inspector/DrawData.h"
#include "client/inspector/Drawers.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/MemberDrawer.h"
#include "client/inspector/TextureViewer.h"
#include "client/inspector/Utility.h"
#include "client/inspector/Viewers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/VideoPlayer.h"
#include "engine/widget/RectTransform.h"

namespace client {
namespace {

using namespace engine;

constexpr float SignWidth = 20;

/// The sign of a part that can be folded, and its name. Gives back whether it is open now.
bool DrawFold(bool isOpen, const std::string& name) {
    // The sign is only a label and shows the state from before this pass; the toggle on the name
    // is what folds and unfolds.
    gui::Label(isOpen ? "▼" : "►", {.width = SignWidth}, Utility::LabelStyle);
    return gui::Toggle(isOpen, name, {}, Utility::YelloLabelStyle);
}

template <class Set, class Key>
void Keep(Set& set, const Key& key, bool isIn) {
    // Inserting a known key and erasing an absent one change nothing, so callers can pass the
    // current state in each pass without asking whether it changed.
    if (isIn)
        set.insert(key);
    else
        set.erase(key);
}

/// The component if it is of this class itself; null for derived classes too.
template <class T>
T* Exactly(Component& component) {
    // typeid of a reference looks at the object's real class, so the static_cast is reached only
    // when that class is T.
    return typeid(component) == typeid(T) ? static_cast<T*>(&component) : nullptr;
}

}  // namespace

void InspectorPanel::Draw(Node& target) {
    const gui::Scope scope(target.Id());
    DrawNodeHeader(target);
    Utility::DrawLine(1);
    DrawPose(target);
    Utility::DrawLine(1);
    for (const Ref<Component> component : target.Components()) {
        // A button of another one may have ended it.
        if (!component || component->IsDying()) continue;
        bool isRemoved = false;
        // An exception in DrawComponent leaves isRemoved false, so a component whose drawing
        // failed is not destroyed.
        Guarded(*component, [&] { isRemoved = DrawComponent(*component); });
        Utility::DrawLine(1);
        if (!isRemoved) continue;
        Destroy(component);
        // Destroy may change the list that the loop walks over, so the loop ends here. The
        // components behind it are left out of this pass only.
        break;
    }
    const gui::Row row;
    gui::FlexibleSpace();
    if (gui::Button("Add Component", {.minWidth = 200}, Utility::ButtonStyle)) mAdding.Open(target);
}

void InspectorPanel::DrawNodeHeader(Node& node) {
    {
        const gui::Row row;
        gui::Space(8);
        // Active state and name are set in each pass, with the old value when nothing was edited.
        // The layer below is set only when another one was chosen.
        node.SetActive(gui::Toggle(node.Active(), "", {.maxWidth = 20}, Utility::ToggleStyle));
        node.SetName(gui::TextField(node.Name(), {}, Utility::TextFieldStyle));
        lockTarget = gui::Toggle(lockTarget, "Lock Inspector", {}, Utility::ToggleStyle);
    }
    const gui::Row row;
    gui::Label("Tag : " + node.Tag(), {}, Utility::LabelStyle);
    gui::Label("Layer : ", {}, Utility::LabelStyle);
    const int layer = Utility::DrawLayerPopup(node.Layer());
    if (layer != node.Layer()) node.SetLayer(layer);
}

void InspectorPanel::DrawPose(Node& node) {
    // The pose shares its set with the components, under the class of the node. Folding it for one
    // node folds it for others of the same class.
    const std::type_index kind = typeid(node);
    bool isOpen = !showHideComponents.contains(kind);
    {
        const gui::Row row;
        isOpen = DrawFold(isOpen, "Transform");
        // The set holds what is folded, hence the negation: a class seen for the first time is
        // open.
        Keep(showHideComponents, kind, !isOpen);
    }
    if (isOpen) DrawTransformComponent(node);
}

bool InspectorPanel::DrawComponent(Component& component) {
    const gui::Scope scope(component.Id());
    // This may be null. Then the name comes from Description, and an open component shows just its
    // header and the button for removing it.
    const TypeInfo* type = Types::All().Of(component);
    const std::type_index kind = typeid(component);
    bool isOpen = !showHideComponents.contains(kind);
    {
        const gui::Row row;
        gui::Label(isOpen ? "▼" : "►", {.width = SignWidth}, Utility::LabelStyle);
        component.SetEnabled(gui::Toggle(component.Enabled(), "", {.width = SignWidth}, Utility::ToggleStyle));
        const std::string name = type ? std::string(type->SimpleName()) : component.Description();
        isOpen = gui::Toggle(isOpen, name, {}, Utility::YelloLabelStyle);
        Keep(showHideComponents, kind, !isOpen);
    }
    // A folded component ends here, so it can be removed only while it is open.
    if (!isOpen) return false;

    mMembers.Begin(ToText(std::int64_t{component.Id()}));
    // The edit count is compared around DrawByKind alone: 7 before and 8 after means that a fixed
    // row was edited. Edits in the member list are reported by IsEdited instead.
    const int edits = gui::Edits();
    // The test of type has to come first, since DrawByKind uses the type of the component without
    // checking it for null.
    const bool isWhole = type && DrawByKind(component);
    const bool isEdited = gui::Edits() != edits;
    if (type && !isWhole) DrawMembers(component, *type);
    if (isEdited || mMembers.IsEdited()) component.TellEdited();
    // A method or a setter may have ended it.
    if (component.IsDying() || Exactly<RectTransform>(component)) return false;

    const gui::Row row;
    gui::FlexibleSpace();
    return gui::Button("Remove Component", {.minWidth = 200}, Utility::ButtonStyle);
}

bool InspectorPanel::DrawByKind(Component& component) {
    // Classes of the game have members that matter more than the rows of their base.
    if (Types::All().Of(component)->origin == TypeOrigin::Game) return false;
    // The first match wins, so the order counts. A dynamic_cast takes derived classes too, while
    // Exactly leaves them to the general list: a class derived from Camera ends in the last branch
    // and returns false.
    if (auto* rectTransform = Exactly<RectTransform>(component))
        DrawRectTransformComponent(*rectTransform);
    else if (auto* collider = dynamic_cast<Collider*>(&component))
        DrawColliderComponent(*collider);
    else if (auto* collider2D = dynamic_cast<Collider2D*>(&component))
        DrawCollider2DComponent(*collider2D);
    else if (auto* renderer = dynamic_cast<Renderer*>(&component))
        DrawRendererComponent(*renderer, *mViewers.materials);
    else if (auto* rigidbody = dynamic_cast<Rigidbody*>(&component))
        DrawRigidbodyComponent(*rigidbody);
    else if (auto* rigidbody2D = dynamic_cast<Rigidbody2D*>(&component))
        DrawRigidbody2DComponent(*rigidbody2D);
    else if (auto* camera = Exactly<Camera>(component))
        DrawCameraComponent(*camera, *mViewers.colors, *mViewers.textures);
    else if (auto* light = Exactly<Light>(component))
        DrawLightComponent(*light, *mViewers.colors, *mViewers.textures);
    else if (auto* videoPlayer = Exactly<VideoPlayer>(component))
        DrawVideoPlayerComponent(*videoPlayer, *mViewers.textures);
    else if (auto* audioSource = Exactly<AudioSource>(component))
        DrawAudioSource(*audioSource);
    else
        return false;
    // A particle system has more to show than the rows of a renderer.
    return !Exactly<ParticleSystem>(component);
}

void InspectorPanel::DrawMembers(Component& component, const TypeInfo& type) {
    // The inner call draws the members of the instance first; the data that it returns then
    // supplies the methods listed below them.
    DrawMethods(component, mMembers.DrawObject(type, &component, 0), 0);
    const gui::Column box({}, &Utility::BoxStyle.Get());
    // This set holds what is open, the opposite of showHideComponents, so static members start
    // folded. The key is the class, as they are shared by its instances.
    bool isOpen = showHideStaticComponents.contains(type.type);
    {
        const gui::Row row;
        isOpen = DrawFold(isOpen, "Static datas");
        Keep(showHideStaticComponents, type.type, isOpen);
    }
    // The null object makes DrawObject list static members.
    if (isOpen) mMembers.DrawObject(type, nullptr, 0);
}

void InspectorPanel::DrawMethods(Component& component, const DrawData* drawData, int depth) {
    const gui::Column box({}, &Utility::BoxStyle.Get());
    // Keyed by the component's id, not its class: opening the methods of one component leaves
    // others of that class folded.
    bool isOpen = showHideComponentMethods.contains(component.Id());
    {
        const gui::Row row;
        isOpen = DrawFold(isOpen, std::string(drawData->type->SimpleName()) + " Methods:");
        Keep(showHideComponentMethods, component.Id(), isOpen);
    }
    if (!isOpen) return;
    // DrawMethod calls with an empty argument list, so methods with parameters are left out, as
    // are those marked as coming from a base type.
    for (const MethodData& method : drawData->methodInfos)
        if (!method.isBaseType && method.method->parameters == 0) DrawMethod(component, method, depth);
}

void InspectorPanel::DrawMethod(Component& owner, const MethodData& data, int depth) {
    const Method& method = *data.method;
    const gui::Column box({}, &Utility::BoxStyle.Get());
    const gui::Row row;
    // At depth 0 this gives one Indent, the same as DrawPropertyOrField gives to members at depth
    // 0.
    gui::Space(static_cast<float>(depth + 1) * MemberDrawer::Indent);
    gui::Label(method.name, {.width = 300}, Utility::LabelStyle);
    gui::FlexibleSpace();
    if (!gui::Button("Call", {.width = 120}, Utility::ButtonStyle)) return;
    try {
        // The method runs in the middle of the pass and may end its owner, so owner is not used
        // after this line, and DrawComponent asks IsDying before it goes on.
        const std::string result = ToText(method.call(&owner, {}));
        LogInfo("Method (" + method.name + ") " +
                (!method.hasResult ? "Call Succeed."
                 : result.empty()  ? "Returning Null"
                                   : "Result: " + result));
    } catch (...) {
        // The exception stops here, so the rest of the panel is still drawn. It is logged only
        // while the debug flag is set.
        if (Utility::DebugFlag()) LogError(CaughtText());
    }
}

}  // namespace client
