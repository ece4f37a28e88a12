/*
 * Tests the small services that the client shares: logging, timers, time scale, events and the
 * choice of the directory server. Logging and events are checked through captured log lines. Most
 * timer tests pump a dispatcher by hand against a clock held in a field, and one lets a dispatcher
 * run its own thread. Tests that change global state put it back at their end, since later tests
 * use the same statics.
 */
#include <gmock/gmock.h>

#include "client/core/Define.h"
#include "client/core/EventSystem.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TimeDispatcher.h"
#include "client/core/TimeScaleMgr.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Logging : public testing::Test, public Logger::ScriptTracer {
protected:
    void SetUp() override {
        settings = engine::NewNode("settings")->Add<GameSetting>();
        settings->IsPrintTestLog = true;
        Logger::LogLevel = Logger::LogLevelType::Info;
        Logger::Scripts = this;
        // The handler logs an error itself, to show that an error raised while reporting is
        // written but not reported again.
        Logger::onError.Add(this, [this](int level, const std::string& text) {
            reports.push_back(std::to_string(level) + " " + text);
            Logger::Error("while reporting");
        });
    }
    void TearDown() override {
        Logger::LogLevel = Logger::LogLevelType::Warning;
        Logger::Scripts = nullptr;
        Logger::onError.Remove(this);
    }
    std::string Trace() const override { return "stack traceback: x"; }

    engine::Loop loop;
    engine::Ref<GameSetting> settings;
    std::vector<std::string> reports;
    LogCapture log;
};

TEST_F(Logging, LevelsMarkAndFilter) {
    const char* nothing = nullptr;
    // Debug lies below the Info level set in SetUp, so it leaves no line.
    Logger::Debug("too low {0}", 1);
    Logger::Info("{1}-{0}", 1, "a");
    // A null argument leaves the text unformatted and adds a note. With no arguments at all, as in
    // the next call, braces stay as they are, so JSON can be logged.
    Logger::Info("a {0}", nothing);
    Logger::Warn("json {\"x\":1} {0}");
    EXPECT_THAT(log.Take(), ElementsAre("plain [Info] a-1", "plain [Info] a {0}, some of the args is null.",
                                        "warning [Warning] json {\"x\":1} {0}"));
    EXPECT_THAT(reports, IsEmpty());
}

TEST_F(Logging, ErrorsCarryTheScriptTraceAndAreReportedOnce) {
    const char* nothing = nullptr;
    Logger::Error("bad {0}", 2.5f);
    EXPECT_THAT(reports, ElementsAre("3 bad 2.5\nstack traceback: x"));
    // The handler runs before the error's own line is written, so the nested error comes first.
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] while reporting\nstack traceback: x",
                                        "error [Error] bad 2.5\nstack traceback: x"));
    reports.clear();
    Logger::Error("b", nothing);
    Logger::Fatal("c");
    EXPECT_THAT(reports, ElementsAre("3 b, some of the args is null.", "4 c"));
    EXPECT_EQ(log.lines[1], "plain [Error] b, some of the args is null.");
}

TEST_F(Logging, NothingPassesWithTheTestLogOff) {
    settings->IsPrintTestLog = false;
    Logger::Fatal("x");
    EXPECT_THAT(log.lines, IsEmpty());
    EXPECT_THAT(reports, IsEmpty());
    // With no settings object left there is no switch to hold the message back, so it is written.
    engine::DestroyNow(settings);
    Logger::Fatal("x");
    EXPECT_THAT(log.lines, testing::Contains("error [Fatal] x"));
}

class Timers : public testing::Test {
protected:
    void Register(std::chrono::milliseconds delay, std::string name) {
        dispatcher.RegisterTimedEvent(delay, [this, name] { fired.push_back(name); });
    }
    std::vector<std::string> Pump(std::int64_t at) {
        // Sets the clock to an absolute time, pumps once and hands over what fired, so each call
        // shows one pump alone.
        now = at;
        dispatcher.Update();
        return std::exchange(fired, {});
    }
    std::int64_t now = 0;
    std::vector<std::string> fired;
    TimeDispatcher dispatcher{[this] { return now; }};
};

TEST_F(Timers, FireInOrderAndAPumpEndsWithItsQueue) {
    Register(300ms, "300");
    Register(100ms, "100");
    Register(200ms, "200");
    EXPECT_THAT(Pump(99), IsEmpty());
    // All three are due at 400, but the last of the queue waits for the next pump.
    EXPECT_THAT(Pump(400), ElementsAre("100", "200"));
    EXPECT_THAT(Pump(400), ElementsAre("300"));
    EXPECT_TRUE(dispatcher.Empty());

    Register(0ms, "a");
    Register(0ms, "b");
    // Due at 350, so it goes in front of the two that are due at 400 and fires alone. Those two
    // keep the order in which they were registered.
    Register(-50ms, "past");
    // Registering never runs a callback at once, not even with a delay of zero or less.
    EXPECT_THAT(fired, IsEmpty());
    EXPECT_THAT(Pump(400), ElementsAre("past"));
    EXPECT_THAT(Pump(400), ElementsAre("a", "b"));
}

TEST_F(Timers, CancelledAndThrowingOnesDoNotStopTheOthers) {
    LogCapture log;
    TimeDispatcher::Handle own;
    // Takes own by reference, because the handle is assigned only after the lambda has been made.
    // The callback then removes itself while it runs and throws.
    own = dispatcher.RegisterTimedEvent(1ms, [&] {
        dispatcher.UnregisterTimedEvent(own);
        throw std::runtime_error("boom");
    });
    const auto cancelled = dispatcher.RegisterTimedEvent(1ms, [this] { fired.push_back("cancelled"); });
    Register(1ms, "last");
    dispatcher.UnregisterTimedEvent(cancelled);
    // A null handle is accepted and changes nothing.
    dispatcher.UnregisterTimedEvent(nullptr);
    EXPECT_THAT(Pump(1), ElementsAre("last"));
    EXPECT_THAT(log.lines, ElementsAre("error [Error] TimeDispatcher doFunc Error!boom"));
}

TEST_F(Timers, OneThatRegistersItselfWithoutDelayDoesNotHoldTheFrame) {
    int runs = 0;
    std::function<void()> again = [&] {
        ++runs;
        dispatcher.RegisterTimedEvent(0ms, again);
    };
    // The direct call is the first run. The clock stands still, so a pump that went on until
    // nothing was due would never return.
    again();
    Pump(0);
    EXPECT_GT(runs, 2);
    EXPECT_LT(runs, 1000);
}

TEST_F(Timers, AnEarlierOneRegisteredInACallbackDropsNoOther) {
    Register(500ms, "list");
    // At 100 this registers one for -200, in front of everything queued. It fires in the same
    // pump, "equal" still follows, and "list" waits for 500.
    dispatcher.RegisterTimedEvent(100ms, [this] { Register(-300ms, "earlier"); });
    Register(100ms, "equal");
    EXPECT_THAT(Pump(100), ElementsAre("earlier", "equal"));
}

TEST(TimerThread, RunsWhatIsDueByItself) {
    std::atomic<int> runs = 0;
    const auto start = std::chrono::steady_clock::now();
    TimeDispatcher dispatcher("timers", [start] { return (std::chrono::steady_clock::now() - start) / 1ms; });
    // Would bring runs to 101 if it fired too early.
    dispatcher.RegisterTimedEvent(1h, [&] { runs += 100; });
    dispatcher.RegisterTimedEvent(1ms, [&] {
        ++runs;
        runs.notify_all();
    });
    // Returns at once if the timer has already fired, so an early notification is not lost.
    runs.wait(0);
    EXPECT_EQ(runs, 1);
    dispatcher.Stop();
}

TEST(TimeScale, IsTheProductOfItsFactors) {
    engine::Loop loop;
    TimeScaleMgr scales;
    scales.SetFightScale(0.5f);
    scales.SetFightTextureScale(0.2f);
    // 0.5 * 0.2 = 0.1.
    EXPECT_FLOAT_EQ(engine::Time().scale, 0.1f);
    scales.RevertScale();
    EXPECT_FLOAT_EQ(engine::Time().scale, 1);
    // The texture factor 0.2 outlived RevertScale while the fight factor went back to 1, so
    // setting any factor brings 0.2 back.
    scales.SetGameScale(1);
    EXPECT_FLOAT_EQ(engine::Time().scale, 0.2f);
}

TEST(Events, ReachTheirListenersInOrder) {
    LogCapture log;
    EventSystem events;
    std::vector<std::string> heard;
    const auto listener = [&](std::string name) {
        return [&heard, name](auto value) { heard.push_back(name + std::to_string(value)); };
    };
    // Their addresses serve as listener keys; the values do not matter.
    const int a = 0, b = 0;
    const auto id = EventID::Event_OrientationChange;
    events.RegEvent(id, &a, listener("a"));
    events.RegEvent(id, &b, listener("b"));
    // Registering a key again replaces its listener and moves it to the end, hence b before a.
    events.RegEvent(id, &a, listener("a"));
    events.PushEvent(id, -1);
    EXPECT_THAT(heard, ElementsAre("b-1", "a-1"));

    heard.clear();
    // b moves behind a, so a still hears the event before this listener removes both, itself
    // included, during the push.
    events.RegEvent(id, &b, [&](int) {
        events.RemoveEvent(id, &a);
        events.RemoveEvent(id, &b);
    });
    events.PushEvent(id, 1);
    EXPECT_THAT(heard, ElementsAre("a1"));
    events.PushEvent(id, 2);
    events.PushEvent(static_cast<EventID>(99), 2);
    // Nobody listens here either, but PushEventExt gives no warning.
    events.PushEventExt(id, 2);
    EXPECT_THAT(log.Take(), ElementsAre("warning the Event(Event_OrientationChange}) has not registered!!!",
                                        "warning the Event(99}) has not registered!!!"));

    heard.clear();
    // A throwing listener ends the push: b hears nothing, and the error is logged once.
    events.RegEventExt(id, &a, [](std::uint64_t) { throw std::runtime_error("boom"); });
    events.RegEventExt(id, &b, listener("b"));
    events.PushEventExt(id, 3);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_THAT(log.Take(), ElementsAre("error PushEvent touch Err:boom"));
}

TEST(Directory, FollowsTypeChannelAndLanguage) {
    struct Case {
        Define::DirectoryType type;
        const char *channel, *language, *address;
        int port;
    };
    const auto before =
        std::exchange(Define::directoryAddresses, {"test", "tw", "twtest", "jp", "jptest", "cn", "cntest"});
    const auto test = Define::DirectoryType::Test, official = Define::DirectoryType::Official;
    const auto unknown = static_cast<Define::DirectoryType>(7);
    // The test type and one channel lead to the test address whatever the language is. Languages
    // are matched with their case, so "jp" falls back to test. An unknown type gives an empty
    // address and port -1.
    for (const Case& c : {Case{test, "x", "Jp", "test", 19000}, Case{official, "ZazudIduviz", "Jp", "test", 19000},
                          Case{official, "x", "Jp", "jp", 19000}, Case{official, "x", "CnTest", "cntest", 19000},
                          Case{official, "x", "jp", "test", 19000}, Case{unknown, "x", "Jp", "", -1}}) {
        Define::SetGameVersion(c.language, "", c.channel, "", "", "");
        const auto directory = Define::GetDirectory(c.type);
        EXPECT_EQ(directory.address, c.address) << c.channel << c.language;
        EXPECT_EQ(directory.port, c.port);
    }
    Define::SetGameVersion("", "", "", "", "", "");
    Define::directoryAddresses = before;
}

}  // namespace
