/*
 * Draws collections in the inspector and changes them through the functions of their
 * CollectionType. Sequences enter by DrawIEnumerable and maps by DrawIDictionary; both split their
 * content into chunks with DrawIEnumerableFolder and pass single entries to DrawEntry, which hands
 * them on to MemberDrawer. What is open, and the map entries still being made, outlast a pass in
 * listDatas and dictDatas. A removal is noted while entries are drawn and carried out after the
 * loop or walk, because doing it at once would shift or destroy what is still being visited.
 */
#include "client/inspector/CollectionDrawer.h"

#include <optional>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/MemberDrawer.h"
#include "client/inspector/Utility.h"
#include "client/inspector/Viewers.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace client {

using namespace engine;

std::shared_ptr<void> NewValue(const ValueType& type) {
    if (!type.create) throw std::invalid_argument(NameOf(type) + " has no default value.");
    // The type's own destroy becomes the deleter, so the value is freed correctly although the
    // pointer is void.
    return {type.create(), type.destroy};
}

std::shared_ptr<void> CopyOf(const ValueType& type, const void* value) {
    // The target must exist before it can be copied into, so a type needs both create and copy;
    // lacking either one throws.
    auto copy = NewValue(type);
    if (!type.copy) throw std::invalid_argument(NameOf(type) + " cannot be copied.");
    type.copy(copy.get(), value);
    return copy;
}

std::string NameOf(const ValueType& type) {
    constexpr const char* Kinds[] = {"Boolean", "Integer", "Real",     "Text",        "Vector",    "Rotation",
                                     "Color",   "Curve",   "Gradient", "Enumeration", "Reference", "Asset",
                                     "List",    "Array",   "Sequence", "Map",         "Record",    "Value"};
    // The type itself is tried before its target. If neither is registered, the kind serves as an
    // index into Kinds, so the order of those names has to follow ValueKind.
    for (const std::type_index named : {type.type, type.target})
        if (const TypeInfo* info = Types::All().Find(named)) return info->name;
    return Kinds[static_cast<std::size_t>(type.kind)];
}

namespace {

constexpr std::size_t ChunkSize = 50;

/// The place of a collection in the panel. It does not name the owner: those at the same place open and fold together.
int StateKey(int depth, int index) {
    // Depth 2 and index 7 give 200007. Places stay distinct as long as an index is below 100000;
    // index 100000 at depth 0 would share its state with index 0 at depth 1.
    return index + depth * 100000;
}

/// True for values that hold others, the only ones whose entries may change. All other values are drawn, and changed,
/// in their place.
bool HoldsOthers(const ValueType& type) {
    return type.collection || type.kind == ValueKind::Record;
}

/// The first element that equals the one at `index`.
std::size_t FirstEqual(const ValueType& list, void* value, std::size_t index) {
    const CollectionType& all = *list.collection;
    const auto equal = all.element().equal;
    // A type without an equality function skips the loop and keeps the given index.
    for (std::size_t i = 0; equal && i < index; ++i)
        if (equal(all.at(value, i), all.at(value, index))) return i;
    return index;
}

std::string CountText(std::size_t count) {
    return "Size : " + ToText(static_cast<std::int64_t>(count));
}

bool DrawSmallButton(const std::string& text, float width = 80) {
    return gui::Button(text, {.width = width}, Utility::ButtonStyle);
}

/// A new element for a list. Null, mostly after a log line, when there can be none.
std::shared_ptr<void> CreateInstance(const ValueType& type) {
    // These kinds give null without a log line, so pressing Add on a list of them changes nothing.
    if (type.kind == ValueKind::Reference || type.kind == ValueKind::Shared || type.collection) return nullptr;
    if (!type.create) {
        LogError("CreateInstance Error : Type (" + NameOf(type) + ") does not have a default constructor.");
        return nullptr;
    }
    auto made = NewValue(type);
    // An enumeration starts at its first registered enumerator, as a freshly made value need not
    // match any of them.
    if (const TypeInfo* info = Types::All().Find(type.type); info && !info->enumerators.empty())
        type.SetInteger(made.get(), info->enumerators.front().value);
    return made;
}

/// Draws one row for each part of a collection. The open part is drawn from its first element to before its end.
void DrawIEnumerableFolder(std::size_t size, int depth, ListData& longListData,
                           const std::function<void(std::size_t first, std::size_t end)>& onDraw) {
    for (std::size_t first = 0; first < size; first += ChunkSize) {
        const int chunk = static_cast<int>(first / ChunkSize);
        // A folded chunk is one line of known height, which lets it be skipped. The open chunk has
        // no such fixed height and is drawn in full.
        if (longListData.IsFoldered(chunk) && gui::SkipsLine(gui::ControlHeight(Utility::LabelStyle))) continue;
        const gui::Scope scope(static_cast<std::uint32_t>(chunk));
        // 120 elements give the rows 0~49, 50~99 and 100~119. With 101 elements the last chunk
        // holds one, and its title is just 100.
        const std::size_t end = std::min(first + ChunkSize, size);
        const std::string title = end - first == 1 ? Format("{0}", {first}) : Format("{0}~{1}", {first, end - 1});
        {
            const gui::Row row;
            gui::Space(static_cast<float>(depth) * MemberDrawer::Indent);
            const std::string sign = longListData.IsFoldered(chunk) ? "►  " : "▼  ";
            if (gui::Toggle(false, sign + title, {}, Utility::LabelStyle)) longListData.ToggleFolder(chunk);
        }
        // The state is read again after the toggle, so a chunk that was just opened shows its
        // elements in the same pass.
        if (!longListData.IsFoldered(chunk)) onDraw(first, end);
    }
}

}  // namespace

void CollectionDrawer::Fold() {
    listDatas.clear();
    dictDatas.clear();
}

void CollectionDrawer::DrawIEnumerable(gui::Row& row, int depth, int index, const ValueType& type, void* value,
                                       const TypeInfo* parentType) {
    const CollectionType& all = *type.collection;
    // Taken before the buttons act: the label and the chunk rows use this count for the whole
    // pass, and the comparison at the end uses it to notice that elements came or went.
    const std::size_t size = all.count(value);
    gui::Label(CountText(size), {}, Utility::LabelStyle);
    if (all.add && DrawSmallButton("Add"))
        if (const auto made = CreateInstance(all.element())) all.add(value, made.get());
    if (all.at && DrawSmallButton("Clear")) all.clear(value);
    row.Close();

    ListData& data = listDatas[StateKey(depth, index)];
    DrawIEnumerableFolder(size, depth + 1, data, [&](std::size_t first, std::size_t end) {
        // The collection may have been cleared in this pass.
        end = std::min(end, all.count(value));
        // Elements that can be reached by index are edited in place. Those of other collections
        // are walked and drawn as copies, with no button to remove them.
        if (all.at)
            DrawListChunk(type, value, parentType, depth + 1, first, end);
        else
            all.walk(value, first, end, [&](const void*, void* element) {
                DrawEntry(Format("Element {0}", {first}), all.element(), element, false, parentType, depth + 1, first);
                ++first;
            });
    });
    // The picker knows a colour by its place, where another one may stand now.
    if (all.count(value) != size) mViewers.colors->SetEnabled(false);
}

void CollectionDrawer::DrawListChunk(const ValueType& type, void* value, const TypeInfo* parentType, int depth,
                                     std::size_t first, std::size_t end) {
    const CollectionType& all = *type.collection;
    std::optional<std::size_t> removed;
    for (std::size_t i = first; i < end; ++i) {
        const gui::Row row;
        DrawEntry(Format("Element {0}", {i}), all.element(), all.at(value, i), true, parentType, depth, i);
        // Removing here would shift the later elements down and let the loop run past the new end.
        if (all.remove && DrawSmallButton("Remove", 100)) removed = i;
    }
    // The first equal element goes, not necessarily the one beside the button: in 5, 7, 5, a press
    // at index 2 takes out index 0 and leaves 7, 5.
    if (removed) all.remove(value, FirstEqual(type, value, *removed));
}

void CollectionDrawer::DrawEntry(const std::string& name, const ValueType& type, void* value, bool isEditable,
                                 const TypeInfo* parentType, int depth, std::size_t index) {
    // The copy lives until this call returns. Making it throws for a type that cannot be created
    // or copied.
    const auto copy = isEditable ? nullptr : CopyOf(type, value);
    mMembers.DrawPropertyOrField(name, type, isEditable ? value : copy.get(), parentType, depth,
                                 static_cast<int>(index), MemberDrawer::NameWidth);
}

void CollectionDrawer::DrawIDictionary(gui::Row& row, int depth, int index, const ValueType& type, void* value,
                                       const TypeInfo* parentType) {
    const CollectionType& all = *type.collection;
    // The type is part of the key because the pending key and value are untyped pointers: a map of
    // another type at the same place must not take them for its own.
    DictionaryData& entry = dictDatas[{StateKey(depth, index), &type}];
    gui::Label(CountText(all.count(value)), {}, Utility::LabelStyle);
    // This only shows or hides the form; a half-made entry is kept while hidden.
    if (DrawSmallButton("Add")) entry.show = !entry.show;
    if (DrawSmallButton("Clear")) all.clear(value);
    row.Close();
    if (entry.show) DrawNewEntry(entry, type, value, parentType, depth);
    // Counted anew, since Clear or a new entry may have changed the map earlier in this pass.
    if (all.count(value) == 0) return;

    const gui::Row below;
    gui::Space(static_cast<float>(depth + 1) * MemberDrawer::Indent);
    const gui::Column box;
    const auto drawChunk = [&](std::size_t first, std::size_t end) {
        DrawDictionaryChunk(type, value, parentType, depth + 1, first, end);
    };
    DrawIEnumerableFolder(all.count(value), depth, listDatas[StateKey(depth, index)], drawChunk);
}

void CollectionDrawer::DrawNewEntry(DictionaryData& entry, const ValueType& type, void* value,
                                    const TypeInfo* parentType, int depth) {
    const CollectionType& all = *type.collection;
    // Made when the form is first drawn and then kept, so that what is entered survives from pass
    // to pass.
    if (!entry.key) entry = {true, NewValue(all.key()), NewValue(all.element())};
    const gui::Row row;
    gui::Space(MemberDrawer::Indent);
    const gui::Column box({}, &Utility::BoxStyle.Get());
    DrawEntry("Key (" + NameOf(all.key()) + "):", all.key(), entry.key.get(), true, parentType, 0, 0);
    DrawEntry("Value (" + NameOf(all.element()) + "):", all.element(), entry.value.get(), true, parentType, 0, 1);
    const gui::Row last;
    gui::Space(static_cast<float>(depth) * MemberDrawer::Indent);
    if (!gui::Button("Add New Object", {}, Utility::ButtonStyle)) return;
    // This check has to come before the insertion, as the value is then written over whatever
    // insert returns. For a key that exists, the form stays open with its content.
    if (all.contains(value, entry.key.get()))
        return LogError(Format("Key:{0}, already existed.", {ToText(all.key(), entry.key.get())}));
    all.element().copy(all.insert(value, entry.key.get()), entry.value.get());
    // Resetting the entry also hides the form, and the next Add starts from fresh values.
    entry = {};
}

void CollectionDrawer::DrawDictionaryChunk(const ValueType& type, void* value, const TypeInfo* parentType, int depth,
                                           std::size_t first, std::size_t end) {
    const CollectionType& all = *type.collection;
    std::shared_ptr<void> removed;
    // The walk passes no index, so first is raised after each entry and numbers the scopes and
    // rows.
    all.walk(value, first, end, [&](const void* key, void* element) {
        const gui::Scope scope(static_cast<std::uint32_t>(first));
        const LongerPath path = mMembers.Enter(ToText(all.key(), key));
        // The cast is harmless because a key that is not editable is drawn as a copy. Changing a
        // key inside the map would break the lookup of its entry.
        DrawEntry("key", all.key(), const_cast<void*>(key), false, parentType, depth, first);
        const gui::Row row;
        // A record or collection is drawn in place, so its parts can be edited. A plain value such
        // as an integer is drawn as a copy.
        DrawEntry("value", all.element(), element, HoldsOthers(all.element()), parentType, depth, first++);
        // The key is copied because the original belongs to the entry that erase destroys.
        if (DrawSmallButton("Remove", 100)) removed = CopyOf(all.key(), key);
    });
    if (removed) all.erase(value, removed.get());
}

}  // namespace client
