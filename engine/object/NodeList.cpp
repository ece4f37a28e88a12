/*
 * Stores nodes in one vector as empty room, then dying nodes, then living ones, so insertions and
 * removals near either end shift few elements. Places are counted from the end of the room.
 * PassOver only counts; the next access that settles the list moves those nodes into the dying
 * part, so marking many costs one pass.
 */
#include "engine/object/NodeList.h"

#include <algorithm>
#include <utility>

#include "engine/object/Node.h"

namespace engine {

int NodeList::IndexOf(const Node& node) const {
    Settle();
    return node.IsDying() ? 0 : static_cast<int>(Find(node, mDying) - mDying);
}

void NodeList::Reserve(std::size_t count) {
    mNodes.reserve(count);
}

void NodeList::Add(std::unique_ptr<Node> node) {
    const bool isDying = node->IsDying();
    Open(isDying ? 0 : All().size(), std::move(node));
    if (isDying) ++mDying;
}

void NodeList::Insert(int index, std::unique_ptr<Node> node) {
    if (node->IsDying()) return Add(std::move(node));
    // A negative index means the front. Living() settles the list, so mDying is current when it is
    // added below.
    const std::size_t place = std::min<std::size_t>(static_cast<std::size_t>(std::max(index, 0)), Living().size());
    Open(mDying + place, std::move(node));
}

std::unique_ptr<Node> NodeList::Take(const Node& node) {
    Settle();
    // A dying node can only stand before mDying and a living one only behind it, which narrows the
    // search.
    const std::size_t place = Find(node, node.IsDying() ? 0 : mDying);
    auto taken = std::move(mNodes[mRoom + place]);
    Close(place);
    if (place < mDying) --mDying;
    return taken;
}

void NodeList::PassOver(const Node& node) {
    ++mPassing;
    mPassed = &node;
}

void NodeList::MovePassing() {
    // Reset first, because All() settles the list and would otherwise call this function again
    // without end.
    const std::uint32_t count = std::exchange(mPassing, 0);
    if (count > 1) {
        // Stable, so the living keep their order: A, B, C, D with B and D passed over becomes B,
        // D, A, C.
        std::stable_partition(mNodes.begin() + mRoom + mDying, mNodes.end(),
                              [](const auto& node) { return node->IsDying(); });
    } else if (const std::size_t place = Find(*mPassed, mDying); place != mDying) {
        // A node already at the border skips this: raising mDying is enough.
        auto own = std::move(mNodes[mRoom + place]);
        Close(place);
        Open(0, std::move(own));
    }
    mDying += count;
}

std::vector<std::unique_ptr<Node>> NodeList::TakeGone() {
    Settle();
    const auto first = mNodes.begin() + mRoom;
    const auto kept = std::partition(first, first + mDying, [](const auto& node) { return node->IsGone(); });
    std::vector<std::unique_ptr<Node>> gone(std::make_move_iterator(first), std::make_move_iterator(kept));
    // The emptied places become room: room 2 and three dying, two of them gone, leaves room 4 and
    // one dying.
    mRoom += static_cast<std::uint32_t>(gone.size());
    mDying -= static_cast<std::uint32_t>(gone.size());
    return gone;
}

/// From both ends at once: loops over all siblings take the first or the last one each time.
std::size_t NodeList::Find(const Node& node, std::size_t first) const {
    // The callers use the result unchecked, so the node must be in the searched part.
    const Nodes all = All();
    std::size_t low = first;
    for (std::size_t high = all.size(); low < high; ++low) {
        if (all[low].get() == &node) return low;
        if (all[--high].get() == &node) return high;
    }
    return low;
}

void NodeList::Open(std::size_t place, std::unique_ptr<Node> node) {
    const std::size_t count = All().size();
    if (place < count / 2) {
        if (mRoom == 0) {
            // Room as large as the list itself keeps repeated insertions at the front cheap: 4
            // nodes move to places 4 to 7 of 8.
            mNodes.resize(2 * count);
            std::move_backward(mNodes.begin(), mNodes.begin() + static_cast<std::ptrdiff_t>(count), mNodes.end());
            mRoom = static_cast<std::uint32_t>(count);
        }
        const auto first = mNodes.begin() + mRoom--;
        *std::move(first, first + static_cast<std::ptrdiff_t>(place), first - 1) = std::move(node);
        return;
    }
    // Before the list grows, it uses the room at its front.
    if (mNodes.size() == mNodes.capacity() && mRoom > count) {
        mNodes.erase(mNodes.begin(), mNodes.begin() + mRoom);
        mRoom = 0;
    }
    mNodes.insert(mNodes.begin() + static_cast<std::ptrdiff_t>(mRoom + place), std::move(node));
}

void NodeList::Close(std::size_t place) {
    // The pointer here must already be moved out: at place 0 nothing overwrites it, and the slot
    // simply becomes room.
    const auto own = mNodes.begin() + static_cast<std::ptrdiff_t>(mRoom + place);
    if (place < All().size() / 2)
        std::move_backward(mNodes.begin() + mRoom++, own, own + 1);
    else
        mNodes.erase(own);
}

}  // namespace engine
