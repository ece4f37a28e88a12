#pragma once

#include <string>

#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class WidgetLabel;
class WidgetTweener;
}  // namespace engine

namespace client {

/// Brings the client from its first scene to the updater: versions, asset bundles, first tables. Stands in the start-up
/// scene on a node of its own, which goes when the scripts take over.
class GameStart : public engine::Component {
public:
    static inline engine::Ref<GameStart> Instance;

    /// The updater checks for updates only with `success`. `wait` is in seconds.
    void startup(bool success, int wait);

    /// Lets the next GameStart begin without waiting for the player's agreement: the platform need not tell it again.
    static void KeepAgreement() { sIsAgreed = true; }

    // The line that tells what is going on, while this is there.
    static void SetStartEnable(bool shown);
    static void SetStartTip(const std::string& text);
    /// Puts a new window below the start-up scene's root and fills in its texts.
    void PlaceWindow(engine::Node& window);
    /// Begins anew without the updates, because something that the start needs cannot be loaded. Shows the line and a
    /// button to leave when that would not help.
    void Recover(const std::string& line, bool success);

    engine::Ref<engine::WidgetLabel> startTip;
    engine::Ref<engine::WidgetTweener> tween;
    engine::Ref<engine::Node> UIRoot;
    /// Shown when the client cannot go on.
    engine::Ref<engine::Node> quitButton;

    /// The start goes on by itself: it neither waits for the player's agreement nor has it failed.
    bool isGoingOn = false;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void OnAgreement(bool isAgreed);
    engine::Routine StartRoutine(bool success, int wait);
    void Show(const std::string& failure);

    static inline bool sIsAgreed = false;
    /// The client starts; no agreement is awaited any more.
    bool mHasBegun = false;

    // Of the last call of startup: a refused agreement may still be accepted.
    engine::RoutineHandle mStart;
    engine::Ref<engine::Node> mUpdater;

    BOOST_DESCRIBE_CLASS(GameStart, (Component), (startTip, tween, UIRoot, quitButton), (), ())
};

}  // namespace client
