#pragma once

#include <vector>

#include "engine/object/Component.h"

namespace engine {
class Widget;
}

namespace client {

class FollowConstraint;

/// Draws the widgets of a head board in four depths of its own, between those of the boards behind it and before it.
class NameBoardDepth : public engine::Component {
public:
    // From the lowest to the highest.
    std::vector<engine::Ref<engine::Widget>> Widgets0, Widgets1, Widgets2, Widgets3;
    /// Boards are sorted by the distance of its target.
    engine::Ref<FollowConstraint> Constraint;

    void Open();
    void Stop();
    void SetLayer(int depth);

protected:
    void OnDestroy() override { Stop(); }

private:
    friend class NameBoardDepthMgr;

    int mDepth = -1;
    /// Its index in the list of the manager.
    std::size_t mPlace = 0;

    BOOST_DESCRIBE_CLASS(NameBoardDepth, (Component), (Widgets0, Widgets1, Widgets2, Widgets3, Constraint), (), ())
};

/// Draws near head boards over those that are farther away.
class NameBoardDepthMgr : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::DepthSorting;
    static inline engine::Ref<NameBoardDepthMgr> Instance;

    void Add(NameBoardDepth& board);
    void Del(NameBoardDepth& board);

protected:
    void OnStart() override { Instance = this; }
    void OnLate() override;

private:
    bool Has(const NameBoardDepth& board) const;

    struct Board {
        /// Null once it is closed.
        engine::Ref<NameBoardDepth> depth;
        /// Squared distance from the camera.
        float distance;
    };
    std::vector<Board> NameBoardList;

    BOOST_DESCRIBE_CLASS(NameBoardDepthMgr, (Component), (), (), ())
};

}  // namespace client
