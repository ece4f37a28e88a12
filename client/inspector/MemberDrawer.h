#pragma once

#include <string>

#include "client/inspector/CollectionDrawer.h"
#include "engine/gui/Controls.h"
#include "engine/object/Types.h"

namespace client {

struct DrawData;
struct Viewers;

/// Adds a member to a path for as long as it lives.
class LongerPath {
public:
    LongerPath(std::string& path, const std::string& member) : mPath(path), mLength(path.size()) {
        mPath += "." + member;
    }
    ~LongerPath() { mPath.resize(mLength); }
    LongerPath(const LongerPath&) = delete;

private:
    std::string& mPath;
    std::size_t mLength;
};

/// Draws the members of any described object: each gets a row with the editor of its type, which changes the value in
/// its place.
class MemberDrawer {
public:
    // How far members stand behind what they belong to, and how much room their names have.
    static constexpr float Indent = 20, NameWidth = 150;
    /// The index of a member that is drawn by itself.
    static constexpr int NoIndex = -1;

    explicit MemberDrawer(const Viewers& viewers) : mViewers(viewers), mCollections(*this, viewers) {}
    MemberDrawer(const MemberDrawer&) = delete;

    /// Called before the members of another owner. The picker knows a colour again by the owner's name and the path to
    /// it.
    void Begin(std::string owner) {
        mPath = std::move(owner);
        mIsEdited = false;
    }
    /// Whether a member was changed since `Begin`.
    bool IsEdited() const { return mIsEdited; }
    /// Folds all collections.
    void FoldCollections() { mCollections.Fold(); }

    /// Draws all members of an object; without an object, the static ones of the type.
    const DrawData* DrawObject(const engine::TypeInfo& type, void* object, int depth);
    void DrawProperty(const engine::Property& property, void* object, const engine::TypeInfo& parentType, int depth,
                      int index, bool drawSet);
    /// Draws one row. False when there is nothing to write back.
    bool DrawPropertyOrField(const std::string& propertyName, const engine::ValueType& propertyType, void* property,
                             const engine::TypeInfo* parentType, int depth, int index, float namewidth);
    LongerPath Enter(const std::string& member) { return {mPath, member}; }

    /// How deep members of members are shown.
    int maximumDepth = 5;

private:
    void DrawField(const engine::Field& field, void* object, const engine::TypeInfo& parentType, int depth, int index);
    /// Draws a value that holds others. The row gets sizes and buttons, and is closed before what stands below it.
    void DrawParts(engine::gui::Row& row, const engine::ValueType& type, void* value,
                   const engine::TypeInfo* parentType, int depth, int index);
    bool DrawValue(const std::string& name, const engine::ValueType& type, void* value);
    bool DrawAsset(const engine::ValueType& type, const void* value);

    const Viewers& mViewers;
    CollectionDrawer mCollections;
    std::string mPath;
    bool mIsEdited = false;
};

}  // namespace client
