#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Types.h"

namespace client {

class UITarvoGridLua;

/// Turns the cells of a list into pages: when the player lets go, the one nearest to a mark glides there. Pages may
/// also turn by themselves. Lengths and speeds are those of the world, where the screen is 2 high.
class CustomerDragAndDrop : public engine::Component {
public:
    enum class UISystem { WidgetKit, CanvasKit };
    enum class MoveType { Horizontal, Vertical };
    BOOST_DESCRIBE_NESTED_ENUM(UISystem, WidgetKit, CanvasKit)
    BOOST_DESCRIBE_NESTED_ENUM(MoveType, Horizontal, Vertical)

    /// Touches on any page and any list. All carousels hear all of them.
    class EventManager {
    public:
        enum class Events { OnPointerDown, OnPointerUp, OnDrag, OnStopInertiaAnimation };
        /// Where the finger is, in pixels, and the real time in seconds.
        using Event = engine::Signal<float, float, double>;

        static Event& Of(Events event) { return eventDic[event]; }
        static void FireEvent(Events event, float x, float y);

    private:
        static inline std::map<Events, Event> eventDic;
    };

    /// Behind the last page comes the first one.
    bool MainBanner = false;
    UISystem uiSystem = UISystem::WidgetKit;
    MoveType moveType = MoveType::Horizontal;
    /// Pages rest here. Must be there.
    engine::Ref<engine::Node> centerTarget;
    /// The node that moves; null: its own.
    engine::Ref<engine::Node> moveObj;
    float moveSpeed = 3;
    /// Nearer than this is there.
    float centerDiff = 0.02f;

    // Script functions that are told a page: one that comes to the middle, and the one at rest.

    std::string notifyLuaFun;
    std::string stopAnimationLuaFun;
    std::function<void(int)> selectIndexChangeFun, onStopAnimationFun;

    bool isAutoSwitch = false;
    /// Seconds that a page rests.
    float autoSwitchTime = 10;

    /// A flick throws the pages; they lose `acceleration` of their speed in each frame.
    bool inertiaEnable = false;
    float inertiaSpeed_Max = 10;
    float inertiaSpeed = 1;
    float acceleration = 0.1f;

    /// Takes hold of the present pages.
    void Init();
    void SetIndexAndMove(int index);
    /// Glides by so many pages.
    void SetIndex(int step);
    /// Brings the page that is on its way to its place at once.
    void Finish();
    /// Puts a page in its place at once.
    void JumpTo(int index);
    /// The list has other pages: the nearest of them comes to its place.
    void OnPagesChanged();
    int GetSelectIndex();
    int GetMaxIndex() const;
    /// The present page rests anew before the next one turns by itself.
    void ResetAutoSwitchTime();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override { Init(); }
    void OnFrame() override;
    void OnDisable() override;

private:
    struct Sample {
        float place;
        double time;
    };
    enum class Turn { None, Glide, Throw };

    int Axis() const { return moveType == MoveType::Horizontal ? 0 : 1; }
    glm::vec3 Along(float distance) const;
    /// The way from a node to the mark.
    float WayOf(const engine::Node& node) const;
    void UpdateDisAndIndex();
    void Begin(Turn turn);
    /// What moves the pages now. Whoever sends the list elsewhere ends that.
    Turn Present() const;
    /// Begins to glide by `centerDis`.
    void Glide();
    /// Glides to the page that is nearest now.
    void GlideToNearest();
    /// Puts the page that is nearest now in its place.
    void Center();
    void DoMove();
    void DoInertiaMove();
    void Throw();
    /// Tells the list where its content is now.
    void FollowWithGrid() const;

    void OnPointerDown();
    void OnPointerUp();
    void OnDrag(float x, float y, double time);
    void OnStopInertiaAnimation();

    engine::Ref<UITarvoGridLua> widgetGrid;
    std::vector<engine::Ref<engine::Node>> nodeList;
    /// The page that the list was sent to before the pages were known.
    std::optional<int> mFirstIndex;
    int centerIndex = 0;
    float centerDis = 0;
    /// The index that was told last.
    int lastIndex = -1;
    Turn mTurn = Turn::None;
    /// The order under which the pages move the list.
    std::uint32_t mOrder = 0;
    /// The goal of a glide, in the space of the parent of `moveObj`, since windows move.
    glm::vec3 targetPos{0};
    /// The direction in which pages turn by themselves; it changes at the ends.
    int nextStep = 1;
    double lastAutoSwitchTime = -1;
    /// A finger holds a page.
    bool firstPointerUp = false;
    std::vector<Sample> mSamples;
    /// The speed of the present throw.
    float mThrow = 0;

    BOOST_DESCRIBE_CLASS(CustomerDragAndDrop, (Component),
                         (MainBanner, uiSystem, moveType, centerTarget, moveObj, moveSpeed, centerDiff, notifyLuaFun,
                          stopAnimationLuaFun, isAutoSwitch, autoSwitchTime, inertiaEnable, inertiaSpeed_Max,
                          inertiaSpeed, acceleration, Init, SetIndexAndMove, SetIndex, GetSelectIndex, GetMaxIndex,
                          ResetAutoSwitchTime),
                         (), ())
};

/// Stands on a page and tells the carousels of touches there.
class NodeCtrl_Widget : public engine::Component {
public:
    void OnPointerUp();

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(NodeCtrl_Widget, (Component), (OnPointerUp), (), ())
};

/// For pages that are not made of widgets: tells the end of any touch.
class NodeCtrl_Canvas : public engine::Component {
protected:
    void OnFrame() override;

private:
    int mTouches = 0;

    BOOST_DESCRIBE_CLASS(NodeCtrl_Canvas, (Component), (), (), ())
};

}  // namespace client
