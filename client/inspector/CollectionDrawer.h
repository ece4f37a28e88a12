#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/gui/Controls.h"
#include "engine/object/ValueType.h"

namespace engine {
struct TypeInfo;
}

namespace client {

class MemberDrawer;
struct Viewers;

/// The open part of a long collection: one at most.
struct ListData {
    int currentIndex = -1;

    bool IsFoldered(int index) const { return index != currentIndex; }
    void ToggleFolder(int index) { currentIndex = index == currentIndex ? -1 : index; }
};

/// The entry that is being made for a map.
struct DictionaryData {
    bool show = false;
    std::shared_ptr<void> key, value;
};

/// Throws for a type whose values cannot be made from nothing.
std::shared_ptr<void> NewValue(const engine::ValueType& type);
std::shared_ptr<void> CopyOf(const engine::ValueType& type, const void* value);
/// A name to show: that under which the type is registered, or the kind of its values.
std::string NameOf(const engine::ValueType& type);

/// Draws what holds others: a list part by part, with buttons that add and remove elements, and a map entry by entry.
class CollectionDrawer {
public:
    CollectionDrawer(MemberDrawer& members, const Viewers& viewers) : mMembers(members), mViewers(viewers) {}

    /// Folds all collections, and drops the entries that were being added.
    void Fold();
    void DrawIEnumerable(engine::gui::Row& row, int depth, int index, const engine::ValueType& type, void* value,
                         const engine::TypeInfo* parentType);
    void DrawIDictionary(engine::gui::Row& row, int depth, int index, const engine::ValueType& type, void* value,
                         const engine::TypeInfo* parentType);

private:
    void DrawListChunk(const engine::ValueType& type, void* value, const engine::TypeInfo* parentType, int depth,
                       std::size_t first, std::size_t end);
    void DrawNewEntry(DictionaryData& entry, const engine::ValueType& type, void* value,
                      const engine::TypeInfo* parentType, int depth);
    void DrawDictionaryChunk(const engine::ValueType& type, void* value, const engine::TypeInfo* parentType, int depth,
                             std::size_t first, std::size_t end);
    /// A value that is not editable is drawn as a copy, so that changes are lost.
    void DrawEntry(const std::string& name, const engine::ValueType& type, void* value, bool isEditable,
                   const engine::TypeInfo* parentType, int depth, std::size_t index);

    MemberDrawer& mMembers;
    const Viewers& mViewers;
    /// The open part of each collection, by its place in the panel.
    std::unordered_map<int, ListData> listDatas;
    /// Entries that are being made, by the place of their map and its type.
    std::map<std::pair<int, const engine::ValueType*>, DictionaryData> dictDatas;
};

}  // namespace client
