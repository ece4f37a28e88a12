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

    Nodes All() const {
        Settle();
        return Nodes(mNodes).subspan(mRoom);
    }
    /// Without what is dying.
    Nodes Living() const {
        Settle();
        return Nodes(mNodes).subspan(mRoom + mDying);
    }
    /// The number of living nodes.
    std::size_t Count() const { return mNodes.size() - mRoom - mDying - mPassing; }
    /// The place among the living nodes.
    int IndexOf(const Node& node) const;

    void Reserve(std::size_t count);
    void Add(std::unique_ptr<Node> node);
    /// An index behind the last one means the end.
    void Insert(int index, std::unique_ptr<Node> node);
    std::unique_ptr<Node> Take(const Node& node);
    /// Counts the node as dying, which must say so itself before anyone looks at the list again.
    void PassOver(const Node& node);
    void PassOverAll() { mDying = static_cast<std::uint32_t>(All().size()); }
    /// Takes out the nodes that are gone.
    std::vector<std::unique_ptr<Node>> TakeGone();

private:
    /// Puts those that were passed over to the front, all in one go: many may go before anyone looks.
    void Settle() const {
        if (mPassing) const_cast<NodeList*>(this)->MovePassing();
    }
    void MovePassing();
    /// The place of a node that stands at `first` or behind it.
    std::size_t Find(const Node& node, std::size_t first) const;
    // Both move the shorter side.
    void Open(std::size_t place, std::unique_ptr<Node> node);
    void Close(std::size_t place);

    std::vector<std::unique_ptr<Node>> mNodes;
    /// Empty places at the front of `mNodes`; the dying nodes follow them.
    std::uint32_t mRoom = 0;
    std::uint32_t mDying = 0;
    /// Nodes that were passed over but still stand among the living, and the last one of them.
    std::uint32_t mPassing = 0;
    const Node* mPassed = nullptr;
};

}  // namespace engine
