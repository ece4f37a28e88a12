#pragma once

#include <cstdint>
#include <set>
#include <typeindex>
#include <unordered_set>

#include "engine/object/Component.h"

namespace engine {
class Node;
struct TypeInfo;
}  // namespace engine

namespace client {

class AddComponentWindow;
class MemberDrawer;
struct DrawData;
struct MethodData;
struct Viewers;

/// Shows all that a node is made of: its pose and its components, each with a drawer of its own or with the plain list
/// of its members and methods.
class InspectorPanel {
public:
    InspectorPanel(MemberDrawer& members, const Viewers& viewers, AddComponentWindow& adding)
        : mMembers(members), mViewers(viewers), mAdding(adding) {}

    void Draw(engine::Node& target);
    /// The tester has locked it: it goes on showing the same node.
    bool IsLocked() const { return lockTarget; }

private:
    void DrawNodeHeader(engine::Node& node);
    void DrawPose(engine::Node& node);
    /// True when it is to be removed.
    bool DrawComponent(engine::Component& component);
    /// Draws the rows that are fixed for such components. True when these are all.
    bool DrawByKind(engine::Component& component);
    void DrawMembers(engine::Component& component, const engine::TypeInfo& type);
    void DrawMethods(engine::Component& component, const DrawData* drawData, int depth);
    static void DrawMethod(engine::Component& owner, const MethodData& method, int depth);

    MemberDrawer& mMembers;
    const Viewers& mViewers;
    AddComponentWindow& mAdding;
    bool lockTarget = false;
    /// Folded kinds of components, those whose static members are shown, and components whose methods are.
    std::set<std::type_index> showHideComponents, showHideStaticComponents;
    std::unordered_set<std::uint32_t> showHideComponentMethods;
};

}  // namespace client
