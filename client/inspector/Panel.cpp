/*
 * Draws the inspector in immediate mode: a pass reads the live values, shows them and stores edits
 * at once, so little is kept between passes but folds, scroll positions and text being typed. A
 * node's components go either to a drawer made for their kind or to the described members, where
 * DrawObject leads through DrawField or DrawProperty to DrawPropertyOrField. That one ends in
 * DrawValue for plain values and in DrawParts for records and collections, and records lead back
 * to DrawObject one level deeper. Two fields are shared along this way: drawnPath, which must hold
 * the owner before members are drawn, and isEdited, which must be cleared before and is read
 * after. The static inspector walks the same members with a null object.
 */
#include <algorithm>
#include <optional>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/DrawData.h"
#include "client/inspector/Drawers.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/inspector/TextureViewer.h"
#include "client/inspector/Utility.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/render/VideoPlayer.h"
#include "engine/widget/RectTransform.h"

namespace client {
namespace {

using namespace engine;
using gui::Place;

constexpr float SignWidth = 20;
constexpr Place Wide{.minWidth = 300};

/// The sign of a part that can be folded, and its name. Gives back whether it is open now.
bool DrawFold(bool isOpen, const std::string& name) {
    // The sign is drawn from the state before the click, so it turns one pass after the toggle
    // did.
    gui::Label(isOpen ? "▼" : "►", {.width = SignWidth}, Utility::LabelStyle);
    return gui::Toggle(isOpen, name, {}, Utility::YelloLabelStyle);
}

// Inserting what is there and erasing what is not change nothing, so callers may store the fold
// state in each pass without asking whether it changed.
template <class Set, class Key>
void Keep(Set& set, const Key& key, bool isIn) {
    if (isIn)
        set.insert(key);
    else
        set.erase(key);
}

/// Null for another kind, also for one that is made from it.
template <class T>
T* Exactly(Component& component) {
    // The typeid of a reference looks at the dynamic type, so the comparison already proves the
    // cast and no dynamic_cast is needed.
    return typeid(component) == typeid(T) ? static_cast<T*>(&component) : nullptr;
}

/// What fails while members are read and written is told only on request: it comes back in every pass.
template <class Step>
void GuardMember(const char* message, const TypeInfo& type, const std::string& member, const Step& step) {
    // A getter or setter that throws ends its own member and not the ones after it. Rows and
    // columns opened inside the step are destroyed while the exception passes through them. The
    // message takes the type as {0}, the member as {1} and the caught text as {2}.
    try {
        step();
    } catch (...) {
        if (Utility::DebugFlag()) LogError(Format(message, {type.SimpleName(), member, CaughtText()}));
    }
}

/// Draws a value with what gives back the edited one.
template <class T, auto Draw>
void Edit(void* value) {
    // The result is stored in each pass, edited or not; whether the user changed something is told
    // by gui::Edits(), which the caller compares. Draw is a template parameter so that each
    // instance is a plain function and fits into the table of editors.
    T& known = *static_cast<T*>(value);
    known = Draw(known);
}

/// Row by row. It is only shown.
void ShowMatrix(void* value) {
    // glm stores columns, so after transposing, index i gives row i. The x, y and z of a
    // translation therefore stand at the end of the first three lines. This is a copy, and the
    // matrix itself stays as it is.
    const glm::mat4 rows = glm::transpose(*static_cast<const glm::mat4*>(value));
    std::string text;
    for (int i = 0; i < 4; ++i) text += (i ? "\n" : "") + ToText(ValueTypeOf<glm::vec4>(), &rows[i]);
    Utility::DrawArea(text, Wide);
}

using Editor = void (*)(void* value);
// Looks for a type by the address of its description, so a member finds its editor only if it
// refers to the same object that ValueTypeOf gives. The table is built at the first call. Null
// means that the caller has to go by the kind instead.
Editor EditorOf(const ValueType& type) {
    static const std::unordered_map<const ValueType*, Editor> editors = {
        {&ValueTypeOf<bool>(), &Edit<bool, [](bool on) { return gui::Toggle(on, "", Wide, Utility::ToggleStyle); }>},
        {&ValueTypeOf<float>(), &Edit<float, [](float number) { return Utility::FloatField(number, Wide); }>},
        {&ValueTypeOf<double>(), &Edit<double, [](double number) { return Utility::DoubleField(number, Wide); }>},
        {&ValueTypeOf<std::string>(), &Edit<std::string, [](auto& text) { return Utility::DrawText(text, Wide); }>},
        {&ValueTypeOf<glm::vec2>(), &Edit<glm::vec2, &Utility::DrawVector2>},
        {&ValueTypeOf<glm::vec3>(), &Edit<glm::vec3, &Utility::DrawVector3>},
        {&ValueTypeOf<glm::vec4>(), &Edit<glm::vec4, &Utility::DrawVector4>},
        {&ValueTypeOf<glm::ivec2>(), &Edit<glm::ivec2, &Utility::DrawVector2Int>},
        {&ValueTypeOf<glm::ivec3>(), &Edit<glm::ivec3, &Utility::DrawVector3Int>},
        {&ValueTypeOf<glm::quat>(), &Edit<glm::quat, &Utility::DrawQuaternion>},
        {&ValueTypeOf<glm::mat4>(), &ShowMatrix},
    };
    const auto found = editors.find(&type);
    return found == editors.end() ? nullptr : found->second;
}

/// A number that does not fit is not taken.
void EditWhole(const ValueType& type, void* value) {
    // The field works on 64 bits whatever the width of the member, and SetInteger takes the number
    // back. Without the comparison the value would be written in passes where nobody touched it.
    const std::int64_t number = type.GetInteger(value);
    const std::int64_t edited = Utility::LongField(number, Wide);
    if (edited != number) type.SetInteger(value, edited);
}

void EditEnumeration(const ValueType& type, void* value) {
    const TypeInfo* info = Types::All().Find(type.type);
    // That of the keys has no names.
    if (!info) return EditWhole(type, value);
    // The popup works on 32 bits. The result is compared with the narrowed number and not with the
    // stored one: a stored 4294967297 is shown as 1, and as long as 1 comes back nothing is
    // written and the upper bits survive.
    const auto number = static_cast<std::int32_t>(type.GetInteger(value));
    const std::int32_t edited = Utility::DrawPopup(number, info, Wide);
    if (edited != number) type.SetInteger(value, edited);
}

}  // namespace

// The panel.

void RuntimeHierarchy::DrawInspector(Ref<Node> target) {
    // The view is a local object, so it stays open for whatever is drawn below and is closed on
    // each of the early returns.
    const gui::ScrollView view = Utility::BeginScrollView(insScrollPos);
    // The watch list and the static inspector take the place of the node, so here the target is
    // not looked at and may be null.
    if (drawWatch) {
        DrawWatchList();
        Utility::DrawLine(1);
        gui::Label("Static Inspector", {}, Utility::YelloLabelStyle);
        return DrawStaticInspector();
    }
    if (!target) return gui::Label("no object selected", {}, Utility::LabelStyle);
    const gui::Scope scope(target->Id());
    DrawNodeHeader(*target);
    Utility::DrawLine(1);
    DrawPose(*target);
    Utility::DrawLine(1);
    for (const Ref<Component> component : target->Components()) {
        // A button of another one may have ended it.
        if (!component || component->IsDying()) continue;
        // Stays false when drawing throws before it returns, so a component that failed to draw is
        // not destroyed for it.
        bool isRemoved = false;
        Guarded(*component, [&] { isRemoved = DrawComponent(*component); });
        Utility::DrawLine(1);
        if (!isRemoved) continue;
        // Destroying waits until DrawComponent has returned, since that still uses the component.
        // The loop is left right after, so that the list is not walked further once one of its
        // entries is ended; what follows is missing for this pass.
        Destroy(component);
        break;
    }
    const gui::Row row;
    gui::FlexibleSpace();
    if (gui::Button("Add Component", {.minWidth = 200}, Utility::ButtonStyle)) addComponentTarget = target;
}

// The active state and the name are handed to the node in each pass, the layer only when another
// one was chosen. The tag is only shown.
void RuntimeHierarchy::DrawNodeHeader(Node& node) {
    {
        const gui::Row row;
        gui::Space(8);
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

// The fold is remembered by the class of the node and not by the node, so folding it here folds it
// for other nodes of that class too. The set holds the folded kinds, which lets a kind that was
// not seen before start open.
void RuntimeHierarchy::DrawPose(Node& node) {
    const std::type_index kind = typeid(node);
    bool isOpen = !showHideComponents.contains(kind);
    {
        const gui::Row row;
        isOpen = DrawFold(isOpen, "Transform");
        Keep(showHideComponents, kind, !isOpen);
    }
    if (isOpen) DrawTransformComponent(node);
}

// Gives back whether the button to remove it was pressed; the caller does the destroying. A
// component without a description still gets its header, named by Description(), but no members.
bool RuntimeHierarchy::DrawComponent(Component& component) {
    const gui::Scope scope(component.Id());
    // Paths begin with the id, so that equal members of two components of one class do not share a
    // path.
    drawnPath = ToText(std::int64_t{component.Id()});
    const TypeInfo* type = Types::All().Of(component);
    const std::type_index kind = typeid(component);
    bool isOpen = !showHideComponents.contains(kind);
    {
        const gui::Row row;
        // The same parts as in DrawFold, written out because the toggle that enables the component
        // stands between sign and name.
        gui::Label(isOpen ? "▼" : "►", {.width = SignWidth}, Utility::LabelStyle);
        component.SetEnabled(gui::Toggle(component.Enabled(), "", {.width = SignWidth}, Utility::ToggleStyle));
        const std::string name = type ? std::string(type->SimpleName()) : component.Description();
        isOpen = gui::Toggle(isOpen, name, {}, Utility::YelloLabelStyle);
        Keep(showHideComponents, kind, !isOpen);
    }
    if (!isOpen) return false;

    // Must be cleared here, because DrawPropertyOrField only adds to it. The drawers made for one
    // kind do not report through it, so for them the count of edits before and after is compared.
    // For described members that count would also take in the folds and method buttons around
    // them, so there the flag set member by member decides.
    isEdited = false;
    const int edits = gui::Edits();
    if (type && DrawByKind(component))
        isEdited = gui::Edits() != edits;
    else if (type)
        DrawMembers(component, *type);
    if (isEdited) component.TellEdited();
    // A method or a setter may have ended it.
    if (component.IsDying() || Exactly<RectTransform>(component)) return false;

    const gui::Row row;
    gui::FlexibleSpace();
    return gui::Button("Remove Component", {.minWidth = 200}, Utility::ButtonStyle);
}

// False means that nothing was drawn yet, so the caller can go on with the described members. It
// needs a component with a description, which DrawComponent checks first. Branches with
// dynamic_cast also take derived classes, while those with Exactly leave a derived class to the
// general drawing.
bool RuntimeHierarchy::DrawByKind(Component& component) {
    // How they are drawn is the least that one wants to know of particles, and of what the game draws itself.
    if (Exactly<ParticleSystem>(component) || Types::All().Of(component)->origin == TypeOrigin::Game) return false;
    if (auto* rectTransform = Exactly<RectTransform>(component))
        DrawRectTransformComponent(*rectTransform);
    else if (auto* collider = dynamic_cast<Collider*>(&component))
        DrawColliderComponent(*collider);
    else if (auto* collider2D = dynamic_cast<Collider2D*>(&component))
        DrawCollider2DComponent(*collider2D);
    else if (auto* renderer = dynamic_cast<Renderer*>(&component))
        DrawRendererComponent(*renderer, Materials());
    else if (auto* rigidbody = dynamic_cast<Rigidbody*>(&component))
        DrawRigidbodyComponent(*rigidbody);
    else if (auto* rigidbody2D = dynamic_cast<Rigidbody2D*>(&component))
        DrawRigidbody2DComponent(*rigidbody2D);
    else if (auto* camera = Exactly<Camera>(component))
        DrawCameraComponent(*camera, Colors(), Textures());
    else if (auto* light = Exactly<Light>(component))
        DrawLightComponent(*light, Colors(), Textures());
    else if (auto* videoPlayer = Exactly<VideoPlayer>(component))
        DrawVideoPlayerComponent(*videoPlayer, Textures());
    else if (auto* audioSource = Exactly<AudioSource>(component))
        DrawAudioSource(*audioSource);
    else
        return false;
    return true;
}

void RuntimeHierarchy::DrawMembers(Component& component, const TypeInfo& type) {
    // The members are drawn while the argument is evaluated, so they stand above the methods. What
    // DrawObject gives back lists the methods.
    DrawMethods(component, DrawObject(type, &component, 0), 0);
    const gui::Column box({}, &Utility::BoxStyle.Get());
    // Unlike the set for components, this one holds the open types, so static members start
    // folded.
    bool isOpen = showHideStaticComponents.contains(type.type);
    {
        const gui::Row row;
        isOpen = DrawFold(isOpen, "Static datas");
        Keep(showHideStaticComponents, type.type, isOpen);
    }
    if (isOpen) DrawObject(type, nullptr, 0);
}

// Members.

const DrawData* RuntimeHierarchy::DrawObject(const TypeInfo& type, void* object, int depth) {
    // Without an object the static members are asked for. The description is given back even when
    // the depth is used up, since DrawMembers needs it for the methods.
    const DrawData* drawData = GetDrawDatas(&type, !object);
    // Ends the descent through records that hold records. With a maximumDepth of 5, members of
    // depth 0 to 4 are drawn, and a record reached at depth 5 shows none.
    if (depth >= maximumDepth) return drawData;
    for (int i = 0; i < std::ssize(drawData->memberInfos); ++i) {
        const MemberData& member = drawData->memberInfos[static_cast<std::size_t>(i)];
        if (member.field)
            DrawField(*member.field, object, type, depth, i);
        else
            DrawProperty(*member.property, object, type, depth, i, member.drawSet);
    }
    return drawData;
}

// The comparison with Real relies on the order of ValueKind: what stands up to it counts as a
// number of one line. When the gui skips that line, the field is not even read.
void RuntimeHierarchy::DrawField(const Field& field, void* object, const TypeInfo& parentType, int depth, int index) {
    // Numbers take one line each, whatever they are.
    if (field.type->kind <= ValueKind::Real && gui::SkipsLine(gui::ControlHeight(Utility::TextFieldStyle))) return;
    GuardMember("Component:{0} field:{1} throw errores:{2}", parentType, field.name, [&] {
        // A constant is edited as a copy that is dropped at the end of the step, so its own memory
        // is not written. Other fields are edited in their place, which is why the result of
        // DrawPropertyOrField is not needed here.
        const auto copy = field.isConstant ? CopyOf(*field.type, field.In(object)) : nullptr;
        void* const value = field.isConstant ? copy.get() : field.In(object);
        DrawPropertyOrField(field.name, *field.type, value, &parentType, depth, index, MemberNameWidth);
    });
}

void RuntimeHierarchy::DrawProperty(const Property& property, void* object, const TypeInfo& parentType, int depth,
                                    int index, bool drawSet) {
    if (property.IsSecret(object)) return;
    GuardMember("Object:{0} property:{1} throw errores:{2}", parentType, property.name, [&] {
        // A property has no place to edit, so the getter fills a temporary value, the row edits
        // that, and the setter gets it back. Without a setter or without drawSet, an edit is lost
        // with the temporary.
        const auto value = NewValue(*property.type);
        property.get(object, value.get());
        const bool isHandedBack =
            DrawPropertyOrField(property.name, *property.type, value.get(), &parentType, depth, index, MemberNameWidth);
        // The setter runs in each pass that gets here, also without an edit, so what it does
        // besides storing happens again and again. A value that was missing or failed to draw is
        // not handed back.
        if (isHandedBack && drawSet && property.set) property.set(object, value.get());
    });
}

bool RuntimeHierarchy::DrawPropertyOrField(const std::string& propertyName, const ValueType& propertyType,
                                           void* property, const TypeInfo* parentType, int depth, int index,
                                           float namewidth) {
    // Too deep counts as handed back, because the value was left as it was read.
    if (depth > maximumDepth) return true;
    ++depth;
    // Must come before the scope below, which hashes the path. The destructor cuts the path back
    // on each way out, exceptions included, so the next member starts from the owner again.
    const LongerPath path(drawnPath, propertyName);
    // Members that a class inherits stand there more than once.
    const gui::Scope scope(static_cast<std::uint32_t>(std::hash<std::string>()(drawnPath)) +
                           static_cast<std::uint32_t>(index));
    // What a collection unfolds stands below its row, whatever the caller puts beside it.
    std::optional<gui::Column> column;
    // The column is declared before the row, and locals are destroyed in reverse order, so the row
    // is closed inside the column.
    if (propertyType.collection) column.emplace();
    gui::Row row;
    // The depth was raised above, so members of depth 0 are already set in by one step.
    gui::Space(static_cast<float>(depth) * MemberIndent);
    gui::Label(propertyName, {.width = namewidth}, Utility::LabelStyle);

    // An edit is noticed by the count having moved while this row was drawn. A record is left out
    // because its members came through this method themselves and set the flag.
    const int edits = gui::Edits();
    bool isHandedBack = true;
    if (!propertyType.collection && propertyType.kind != ValueKind::Record) {
        isHandedBack = DrawValue(propertyName, propertyType, property);
    } else {
        // Failures of collections and records are caught here and logged without asking for the
        // debug flag. They give false, so DrawProperty does not hand a half drawn value to the
        // setter.
        try {
            DrawParts(row, propertyType, property, parentType, depth, index);
        } catch (...) {
            LogError(CaughtText());
            isHandedBack = false;
        }
    }
    // Members of a record speak for themselves.
    isEdited |= propertyType.kind != ValueKind::Record && gui::Edits() != edits;
    return isHandedBack;
}

// Maps are asked for first, as a map that also sets collection would otherwise be drawn as a plain
// sequence. The depth comes in already raised, so drawing the record's members goes one level
// down. They are changed inside the holder's memory; for a property that is the temporary, which
// the setter then takes back whole.
void RuntimeHierarchy::DrawParts(gui::Row& row, const ValueType& type, void* value, const TypeInfo* parentType,
                                 int depth, int index) {
    if (type.kind == ValueKind::Map) return DrawIDictionary(row, depth, index, type, value, parentType);
    if (type.collection) return DrawIEnumerable(row, depth, index, type, value, parentType);
    const TypeInfo* record = Types::All().Find(type.type);
    // A record without a description shows just the name of its type.
    if (!record) return Utility::DrawObjectField(NameOf(type), Wide);
    const gui::Column box({}, &Utility::BoxStyle.Get());
    DrawObject(*record, value, depth);
}

// Exact types come before kinds, so a type with an editor of its own does not reach the general
// branches. False tells DrawProperty not to call the setter, which happens for a missing reference
// or asset.
bool RuntimeHierarchy::DrawValue(const std::string& name, const ValueType& type, void* value) {
    if (const Editor edit = EditorOf(type)) {
        edit(value);
    } else if (type.kind == ValueKind::Integer) {
        EditWhole(type, value);
    } else if (type.kind == ValueKind::Enumeration) {
        EditEnumeration(type, value);
    } else if (type.kind == ValueKind::Color) {
        Color& color = *static_cast<Color*>(value);
        // The path behind the name tells colours of equal name apart. A member "tint" of component
        // 42 gets "tint##42.tint", as the path already ends with the member.
        color = Colors().DrawColorField(name + "##" + drawnPath, color);
    } else if (type.type == typeid(ByteColor)) {
        ByteColor& color = *static_cast<ByteColor*>(value);
        // The picker works on Color, so bytes are converted there and back in each pass.
        const Color edited = Colors().DrawColorField(name + "##" + drawnPath, Utility::Color32ToColor(color));
        color = Utility::ColorToColor32(edited);
    } else if (type.kind == ValueKind::Shared) {
        return DrawAsset(type, value);
    } else {
        const std::string text = ToText(type, value);
        // An empty text means a missing object only for a reference; for other kinds it means that
        // there is nothing to print, and the name of the type is shown instead.
        const bool isMissing = type.kind == ValueKind::Reference && text.empty();
        Utility::DrawObjectField(text.empty() && !isMissing ? NameOf(type) : text, Wide);
        return !isMissing;
    }
    return true;
}

// The asset is shown and not changed here. A cast that does not fit gives null, which the viewer's
// field then receives. In the last branch an asset without a name is shown by its type, while null
// goes through ToText.
bool RuntimeHierarchy::DrawAsset(const ValueType& type, const void* value) {
    const std::shared_ptr<Asset> asset = type.shared(value);
    if (type.target == typeid(Texture) || type.target == typeid(RenderTexture))
        Textures().DrawTextureField(std::dynamic_pointer_cast<Texture>(asset));
    else if (type.target == typeid(Sprite))
        Textures().DrawSpriteField(std::dynamic_pointer_cast<Sprite>(asset));
    else if (type.target == typeid(Material))
        Materials().DrawMaterialField(std::dynamic_pointer_cast<Material>(asset));
    else
        Utility::DrawObjectField(!asset || !asset->AssetName().empty() ? ToText(type, value) : NameOf(type), Wide);
    return asset != nullptr;
}

// Methods.

void RuntimeHierarchy::DrawMethods(Component& component, const DrawData* drawData, int depth) {
    const gui::Column box({}, &Utility::BoxStyle.Get());
    bool isOpen = showHideComponentMethods.contains(component.Id());
    {
        const gui::Row row;
        isOpen = DrawFold(isOpen, std::string(drawData->type->SimpleName()) + " Methods:");
        Keep(showHideComponentMethods, component.Id(), isOpen);
    }
    if (!isOpen) return;
    // Only methods without parameters are offered, because the button calls them with an empty
    // argument list. Inherited ones are left out.
    for (const MethodData& method : drawData->methodInfos)
        if (!method.isBaseType && method.method->parameters == 0) DrawMethod(component, method, depth);
}

void RuntimeHierarchy::DrawMethod(Component& owner, const MethodData& data, int depth) {
    const Method& method = *data.method;
    const gui::Column box({}, &Utility::BoxStyle.Get());
    const gui::Row row;
    gui::Space(static_cast<float>(depth + 1) * MemberIndent);
    gui::Label(method.name, {.width = 300}, Utility::LabelStyle);
    gui::FlexibleSpace();
    // The method runs in the middle of the pass and may end its owner, which is why DrawComponent
    // asks IsDying afterwards.
    if (!gui::Button("Call", {.width = 120}, Utility::ButtonStyle)) return;
    try {
        // An empty text counts as null in the message, unless the method has no result at all.
        const std::string result = ToText(method.call(&owner, {}));
        LogInfo("Method (" + method.name + ") " +
                (!method.hasResult ? "Call Succeed."
                 : result.empty()  ? "Returning Null"
                                   : "Result: " + result));
    } catch (...) {
        if (Utility::DebugFlag()) LogError(CaughtText());
    }
}

// Static members of any type.

const TypeInfo* RuntimeHierarchy::GetTypeFrom(const std::string& typeName, TypeOrigin origin, bool checkComponent) {
    // The first match in the list wins, so of two types with the same simple name the later one is
    // not reached. Abstract types are passed over, and checkComponent narrows the search to
    // components.
    for (const TypeInfo* type : Types::All().List(origin))
        if (type->SimpleName() == typeName && !type->isAbstract && (type->isComponent || !checkComponent)) return type;
    return nullptr;
}

void RuntimeHierarchy::DrawStaticInspector() {
    const gui::ScrollView view = Utility::BeginScrollView(staticScrollPos);
    if (!staticType) return ChooseStaticType();
    const gui::Scope scope(0);
    // Here the type's name takes the place of the component id at the beginning of the paths.
    drawnPath = staticType->name;
    {
        const gui::Row row;
        gui::Label(staticType->name, {}, Utility::YelloLabelStyle);
        if (gui::Button("Inspect other", {}, Utility::ButtonStyle)) {
            staticType = nullptr;
            // The names belong to the type that is being left. They must go together with it,
            // since the loop below uses what FindProperty gives for them without a check.
            inspect_static_property.clear();
            return;
        }
    }
    DrawObject(*staticType, nullptr, 0);
    // Stands before the loop, so a name added now is drawn in the same pass and the list does not
    // grow while it is walked.
    AddStaticProperty();
    for (auto name = inspect_static_property.begin(); name != inspect_static_property.end(); ++name) {
        const gui::Row row;
        // The index -1 keeps this row apart from the same property drawn by DrawObject: one adds
        // -1 to the hash of the path, the other an index from 0 on.
        DrawProperty(*staticType->FindProperty(*name), nullptr, *staticType, 0, -1, true);
        if (!gui::Button("Remove", {.width = 120}, Utility::ButtonStyle)) continue;
        // Erasing makes the iterator invalid, so the loop has to end here; the names behind it are
        // back in the next pass.
        inspect_static_property.erase(name);
        break;
    }
}

void RuntimeHierarchy::ChooseStaticType() {
    {
        const gui::Row row;
        gui::Label("Static Class Name : ", {}, Utility::LabelStyle);
        staticTypeStr = gui::TextField(staticTypeStr, {}, Utility::TextFieldStyle);
    }
    // The button is asked first, so it is drawn even while the text is empty.
    if (!gui::Button("Inspect", {}, Utility::ButtonStyle) || staticTypeStr.empty()) return;
    // Types of the game win over those of the engine with the same name. The members appear in the
    // next pass, as DrawStaticInspector has already returned to this choice.
    staticType = GetTypeFrom(staticTypeStr, TypeOrigin::Game, false);
    if (!staticType) staticType = GetTypeFrom(staticTypeStr, TypeOrigin::Engine, false);
    if (!staticType) LogWarning("Cannot find this type.");
}

void RuntimeHierarchy::AddStaticProperty() {
    const gui::Row row;
    gui::Label("Add property name : ", {}, Utility::LabelStyle);
    addStaticStr = gui::TextField(addStaticStr, {}, Utility::TextFieldStyle);
    if (!gui::Button("Add", {.width = 120}, Utility::ButtonStyle)) return;
    // The text field is emptied whether or not the name is accepted. A name that is already listed
    // is dropped without a message.
    const std::string name = std::exchange(addStaticStr, {});
    if (std::ranges::find(inspect_static_property, name) != inspect_static_property.end()) return;
    const Property* property = staticType->FindProperty(name);
    // Only static properties may enter the list, because they are read and set with a null object.
    if (property && property->isStatic)
        inspect_static_property.push_back(name);
    else
        LogWarning("Cannot find : " + name);
}

}  // namespace client
