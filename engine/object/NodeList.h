#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Node;

/// The children of a node, or the roots of a scene, in their order. Both ends are quick to reach, however many there
/// are. What is dying stands before the others, so that they can be counted without it.
class NodeList {
public:
    using Nodes = std::span<const std::unique_ptr<Node>>;

    Nodes All() const { return Nodes(mNodes).subspan(mRoom); }
    /// Without what is dying.
    Nodes Living() const { return Nodes(mNodes).subspan(mRoom + mDying); }
    /// Among the living.
    int IndexOf(const Node& node) const;

    void Reserve(std::size_t count) { mNodes.reserve(count); }
    void Add(std::unique_ptr<Node> node);
    /// An index behind the last one means the end.
    void Insert(int index, std::unique_ptr<Node> node);
    std::unique_ptr<Node> Take(const Node& node);
    /// It counts as dying from now on.
    void PassOver(const Node& node);
    void PassOverAll() { mDying = static_cast<std::uint32_t>(All().size()); }
    /// All whose life is over.
    std::vector<std::unique_ptr<Node>> TakeGone();

private:
    std::size_t Find(const Node& node) const;
    // Both move the shorter side.
    void Open(std::size_t place, std::unique_ptr<Node> node);
    void Close(std::size_t place);

    std::vector<std::unique_ptr<Node>> mNodes;
    /// So many empty places stand first.
    std::uint32_t mRoom = 0;
    std::uint32_t mDying = 0;
};

}  // namespace engine
