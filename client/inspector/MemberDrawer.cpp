/*
 * Draws the members of an object from its type information, one row for each, and goes down into
 * records and collections. DrawObject walks the list, DrawField and DrawProperty fetch the value,
 * and DrawPropertyOrField draws the row and hands the value to DrawValue or DrawParts. For a
 * record DrawParts calls DrawObject again, until maximumDepth stops it. Values are edited in place
 * through untyped pointers: a field in the object itself, a property in a temporary that goes to
 * its setter. The path and the edited flag are shared by the whole walk.
 */
#include "client/inspector/MemberDrawer.h"

#include <optional>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/DrawData.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/TextureViewer.h"
#include "client/inspector/Utility.h"
#include "client/inspector/Viewers.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

namespace client {
namespace {

using namespace engine;
using gui::Place;

constexpr Place Wide{.minWidth = 300};

/// Errors of reading and writing members are logged only on request: they come back in every pass.
template <class Step>
void GuardMember(const char* message, const TypeInfo& type, const std::string& member, const Step& step) {
    // Each member has its own guard, so a getter that throws spoils its own row and the members
    // after it are still drawn.
    try {
        step();
    } catch (...) {
        if (Utility::DebugFlag()) LogError(Format(message, {type.SimpleName(), member, CaughtText()}));
    }
}

/// Edits a value in its place, with a field that gives back the edited one.
template <class T, auto Draw>
void Edit(void* value) {
    // The pointer has to lead to a T. EditorOf sees to that by pairing each editor with its value
    // type. The result is stored in each pass, edited or not.
    T& known = *static_cast<T*>(value);
    known = Draw(known);
}

/// Shows a matrix row by row. It cannot be edited.
void ShowMatrix(void* value) {
    // glm keeps matrices by columns, so after transposing, rows[i] is the i-th row. A translation
    // by 1, 2, 3 thus ends the first three lines.
    const glm::mat4 rows = glm::transpose(*static_cast<const glm::mat4*>(value));
    std::string text;
    for (int i = 0; i < 4; ++i) text += (i ? "\n" : "") + ToText(ValueTypeOf<glm::vec4>(), &rows[i]);
    Utility::DrawArea(text, Wide);
}

using Editor = void (*)(void* value);
Editor EditorOf(const ValueType& type) {
    // The keys are addresses, so a type is found only if it is the very object that ValueTypeOf
    // gives; an equal copy would not be.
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
    // Null tells DrawValue to choose by the kind of the type instead.
    return found == editors.end() ? nullptr : found->second;
}

/// Edits a whole number. One that does not fit the type is not taken.
void EditWhole(const ValueType& type, void* value) {
    const std::int64_t number = type.GetInteger(value);
    const std::int64_t edited = Utility::LongField(number, Wide);
    // Set only after a change, so a number that nobody edited is not written back.
    if (edited != number) type.SetInteger(value, edited);
}

void EditEnumeration(const ValueType& type, void* value) {
    const TypeInfo* info = Types::All().Find(type.type);
    // The type of the keys has no names.
    if (!info) return EditWhole(type, value);
    const auto number = static_cast<std::int32_t>(type.GetInteger(value));
    // The popup works with 32-bit numbers, hence the conversion on the way in.
    const std::int32_t edited = Utility::DrawPopup(number, info, Wide);
    if (edited != number) type.SetInteger(value, edited);
}

}  // namespace

const DrawData* MemberDrawer::DrawObject(const TypeInfo& type, void* object, int depth) {
    // Without an object the static members are asked for. The data is returned even when depth
    // stops the drawing, as InspectorPanel needs its list of methods.
    const DrawData* drawData = GetDrawDatas(&type, !object);
    // With a maximumDepth of 4, an object at depth 3 still shows its members, but a record among
    // them reaches depth 4 and shows an empty box.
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

// The test for numbers compares kinds by order, so it depends on ValueKind listing the number
// kinds up to Real first. Other kinds may need more than one line and are not skipped here.
void MemberDrawer::DrawField(const Field& field, void* object, const TypeInfo& parentType, int depth, int index) {
    // Numbers take one line each, whatever they are.
    if (field.type->kind <= ValueKind::Real && gui::SkipsLine(gui::ControlHeight(Utility::TextFieldStyle))) return;
    GuardMember("Component:{0} field:{1} throw errores:{2}", parentType, field.name, [&] {
        // A constant is drawn from a copy that is dropped afterwards, so edits cannot reach it.
        // Other fields are edited in the object itself, so the result of DrawPropertyOrField is
        // not needed.
        const auto copy = field.isConstant ? CopyOf(*field.type, field.In(object)) : nullptr;
        void* const value = field.isConstant ? copy.get() : field.In(object);
        DrawPropertyOrField(field.name, *field.type, value, &parentType, depth, index, NameWidth);
    });
}

void MemberDrawer::DrawProperty(const Property& property, void* object, const TypeInfo& parentType, int depth,
                                int index, bool drawSet) {
    // Such a property gets no row, and its getter is not called.
    if (property.IsSecret(object)) return;
    GuardMember("Object:{0} property:{1} throw errores:{2}", parentType, property.name, [&] {
        // A property has no address to edit in place, so its value is read into a temporary that
        // lives until the setter has run.
        const auto value = NewValue(*property.type);
        property.get(object, value.get());
        const bool isHandedBack =
            DrawPropertyOrField(property.name, *property.type, value.get(), &parentType, depth, index, NameWidth);
        // The setter runs in each pass in which the value is handed back, even without an edit, so
        // it has to cope with getting its own value. A null asset or a failure in the parts keeps
        // it from being called.
        if (isHandedBack && drawSet && property.set) property.set(object, value.get());
    });
}

bool MemberDrawer::DrawPropertyOrField(const std::string& propertyName, const ValueType& propertyType, void* property,
                                       const TypeInfo* parentType, int depth, int index, float namewidth) {
    if (depth > maximumDepth) return true;
    // Raised before it is used for the indent, so members at depth 0 are moved in by one step, and
    // parts below get the higher depth.
    ++depth;
    // Comes before the scope, whose id is the hash of the path plus the index. Two members of the
    // same name at indices 2 and 5 thus get ids that differ by 3.
    const LongerPath path = Enter(propertyName);
    // Members that a class inherits stand there more than once.
    const gui::Scope scope(static_cast<std::uint32_t>(std::hash<std::string>()(mPath)) +
                           static_cast<std::uint32_t>(index));
    // An unfolded collection stands below its row, whatever the caller puts beside that.
    std::optional<gui::Column> column;
    if (propertyType.collection) column.emplace();
    // Declared after the column, so it ends first and the column encloses the whole row. DrawParts
    // passes it on to the collection drawers.
    gui::Row row;
    gui::Space(static_cast<float>(depth) * Indent);
    gui::Label(propertyName, {.width = namewidth}, Utility::LabelStyle);

    // A different count after drawing sets mIsEdited, which then stays set through the later
    // members, so one edit is enough for InspectorPanel to tell the component.
    const int edits = gui::Edits();
    bool isHandedBack = true;
    if (!propertyType.collection && propertyType.kind != ValueKind::Record) {
        isHandedBack = DrawValue(propertyName, propertyType, property);
    } else {
        try {
            DrawParts(row, propertyType, property, parentType, depth, index);
        } catch (...) {
            LogError(CaughtText());
            // Parts may have been edited before the exception, so DrawProperty is kept from
            // passing a half-finished value to the setter.
            isHandedBack = false;
        }
    }
    // Members of a record speak for themselves.
    mIsEdited |= propertyType.kind != ValueKind::Record && gui::Edits() != edits;
    return isHandedBack;
}

void MemberDrawer::DrawParts(gui::Row& row, const ValueType& type, void* value, const TypeInfo* parentType, int depth,
                             int index) {
    // Maps are tested first, so that one which also has collection set goes to the dictionary
    // drawer.
    if (type.kind == ValueKind::Map) return mCollections.DrawIDictionary(row, depth, index, type, value, parentType);
    if (type.collection) return mCollections.DrawIEnumerable(row, depth, index, type, value, parentType);
    const TypeInfo* record = Types::All().Find(type.type);
    // A record without type information has no members to list, so only the name of its type is
    // shown.
    if (!record) return Utility::DrawObjectField(NameOf(type), Wide);
    const gui::Column box({}, &Utility::BoxStyle.Get());
    DrawObject(*record, value, depth);
}

bool MemberDrawer::DrawValue(const std::string& name, const ValueType& type, void* value) {
    // The table comes before the tests of kind, so a type listed there gets its own editor
    // whatever its kind is. The result tells whether the value may be handed to a setter.
    if (const Editor edit = EditorOf(type)) {
        edit(value);
    } else if (type.kind == ValueKind::Integer) {
        EditWhole(type, value);
    } else if (type.kind == ValueKind::Enumeration) {
        EditEnumeration(type, value);
    } else if (type.kind == ValueKind::Color) {
        Color& color = *static_cast<Color*>(value);
        // The path in the name keeps apart colour fields of members that are called the same.
        color = mViewers.colors->DrawColorField(name + "##" + mPath, color);
    } else if (type.type == typeid(ByteColor)) {
        ByteColor& color = *static_cast<ByteColor*>(value);
        // The field works on Color, so the bytes are converted for it and the result is converted
        // back.
        const Color edited = mViewers.colors->DrawColorField(name + "##" + mPath, Utility::Color32ToColor(color));
        color = Utility::ColorToColor32(edited);
    } else if (type.kind == ValueKind::Shared) {
        return DrawAsset(type, value);
    } else {
        const std::string text = ToText(type, value);
        // An empty text means a missing target only for references; it is shown empty and not
        // handed back. For other kinds the name of the type stands in for it.
        const bool isMissing = type.kind == ValueKind::Reference && text.empty();
        Utility::DrawObjectField(text.empty() && !isMissing ? NameOf(type) : text, Wide);
        return !isMissing;
    }
    return true;
}

bool MemberDrawer::DrawAsset(const ValueType& type, const void* value) {
    // Assets are shown but not replaced here, hence the const pointer.
    const std::shared_ptr<Asset> asset = type.shared(value);
    if (type.target == typeid(Texture) || type.target == typeid(RenderTexture))
        mViewers.textures->DrawTextureField(std::dynamic_pointer_cast<Texture>(asset));
    else if (type.target == typeid(Sprite))
        mViewers.textures->DrawSpriteField(std::dynamic_pointer_cast<Sprite>(asset));
    else if (type.target == typeid(Material))
        mViewers.materials->DrawMaterialField(std::dynamic_pointer_cast<Material>(asset));
    else
        Utility::DrawObjectField(!asset || !asset->AssetName().empty() ? ToText(type, value) : NameOf(type), Wide);
    // False for a null asset, so DrawProperty does not call the setter with it.
    return asset != nullptr;
}

}  // namespace client
