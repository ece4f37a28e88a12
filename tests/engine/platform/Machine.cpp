/*
 * Exercises what the engine stores on and asks of its machine: preferences, web addresses and a
 * simulated plugin. The preference tests write through one object and mostly read through a fresh
 * one on the same path, so values must really pass through the file; several harm or hide that
 * file in between. The others swap process-wide state, namely the device or the current plugin,
 * and replace it again at the end. Plugin messages and automatic saves wait for `Loop::Step`, so
 * those tests look both before and after a step.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "engine/base/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Gives a test its own path in the temporary folder, with the process id in its name so that runs
// side by side do not meet. The folder is not created here: tests that put something there by hand
// create it first, the others rely on `Save`.
class PreferencesFile : public testing::Test {
protected:
    // Runs also when an ASSERT ends a test early, so neither the changed folders nor the files
    // reach the next test.
    ~PreferencesFile() override {
        SetAppFolders(before);
        std::filesystem::remove_all(folder);
    }
    /// Where the application's own are from now on.
    void Use(const std::filesystem::path& persistent) {
        // Starts from the folders found at the beginning, so a second call replaces the first and
        // leaves the other folders alone.
        Folders folders = before;
        folders.persistent = persistent;
        SetAppFolders(folders);
    }
    const Folders before = AppFolders();
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("preferences" + std::to_string(getpid()));
    const std::filesystem::path file = folder / "preferences";
};

TEST_F(PreferencesFile, KeepsValuesByKind) {
    Preferences first(file);
    first.SetInt("volume", -3);
    first.SetFloat("distance", 25);
    // A line break, a quote and bytes that are not valid UTF-8 have to come back unchanged.
    first.SetText("history0", "背包\n\xff\xfe\"");
    first.SetText("gone", "x");
    first.Delete("gone");
    ASSERT_TRUE(first.Save());

    const Preferences second(file);
    EXPECT_EQ(second.Int("volume"), -3);
    EXPECT_EQ(second.Float("distance"), 25);
    EXPECT_EQ(second.Text("history0"), "背包\n\xff\xfe\"");
    EXPECT_FALSE(second.Has("gone"));
    // Asking for a value as another kind gives the empty value of that kind, with no conversion.
    EXPECT_EQ(second.Int("history0"), 0);
    EXPECT_EQ(second.Text("volume"), "");
}

TEST_F(PreferencesFile, ASaveThatDiesOnTheWayLosesNothing) {
    Preferences preferences(file);
    preferences.SetInt("level", 1);
    ASSERT_TRUE(preferences.Save());
    // No file may grow any more, as on a full disk.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Lowers just the soft limit. The hard one stays, since a process without privileges could not
    // raise it again and the limit would outlast the test.
    const rlimit full{0, before.rlim_max};
    // The default action of this signal ends the process; when it is ignored, the write fails with
    // an error instead.
    const auto handler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    preferences.SetInt("level", 2);
    // Kept in a variable and checked after the limit is lifted, because a failure message may
    // itself go to a file.
    const bool isSaved = preferences.Save();
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);
    EXPECT_FALSE(isSaved);
    // Still the earlier 1: the failed save must not have touched the good file.
    EXPECT_EQ(Preferences(file).Int("level"), 1);

    // No value is set in between, so the failed save must have left the change marked as unsaved.
    EXPECT_TRUE(preferences.Save()) << "what could not be saved was forgotten";
    EXPECT_EQ(Preferences(file).Int("level"), 2);
}

TEST_F(PreferencesFile, ThoseOfTheApplicationFollowItsFolder) {
    Use(folder);
    Preferences::Current().SetInt("level", 3);
    EXPECT_TRUE(Preferences::Current().Save());
    EXPECT_EQ(Preferences(file).Int("level"), 3);
    // `Current` has to notice the new folder and drop the values of the old one.
    Use(folder / "other");
    EXPECT_FALSE(Preferences::Current().Has("level"));
}

TEST_F(PreferencesFile, ATornFileIsSetAside) {
    Preferences preferences(file);
    preferences.SetText("name", "a long enough text");
    ASSERT_TRUE(preferences.Save());
    // Twelve bytes are fewer than the 18 characters of the value alone, so the cut takes away part
    // of it.
    const std::string torn = ReadFile(file)->substr(0, 12);
    std::ofstream(file, std::ios::binary) << torn;

    Preferences after(file);
    EXPECT_FALSE(after.Has("name"));
    after.SetInt("new", 1);
    EXPECT_TRUE(after.Save());
    // The torn bytes are kept beside the file exactly as they were, while the new save takes the
    // usual path.
    EXPECT_EQ(ReadFile(file.string() + ".damaged"), torn);
}

TEST_F(PreferencesFile, WhatTheStorageHasLostIsSetAside) {
    std::filesystem::create_directories(folder);
    // It can be opened, but its first byte is an I/O error.
    std::filesystem::create_symlink("/proc/self/mem", file);
    Preferences preferences(file);
    preferences.SetText("name", "new");
    // The save has to put a real file in place of the link, or the reading below would meet the
    // same error.
    EXPECT_TRUE(preferences.Save());
    EXPECT_EQ(Preferences(file).Text("name"), "new");
}

TEST_F(PreferencesFile, WhatTheStorageGivesBackCompletesWhatWasSetSince) {
    const std::string aside = file.string() + ".damaged";
    // The second object writes a sound file under the name used for damaged ones, as if the
    // storage could read it again.
    Preferences newer(file), older(aside);
    newer.SetText("name", "new");
    for (const char* key : {"name", "place"}) older.SetText(key, "old");
    ASSERT_TRUE(newer.Save() && older.Save());
    // The first start takes `place` from the file set aside, keeps the newer `name` and removes
    // that file. The second finds nothing aside, so it shows that the joined values were written
    // back without a call of `Save`.
    for (int start = 0; start < 2; ++start) {
        const Preferences after(file);
        EXPECT_EQ(after.Text("name") + " " + after.Text("place"), "new old");
        EXPECT_FALSE(std::filesystem::exists(aside));
    }
}

TEST_F(PreferencesFile, ADamagedFileEndsNoStack) {
    std::filesystem::create_directories(folder);
    // A reader that called itself for each of the ten million levels could run out of stack.
    std::ofstream(file, std::ios::binary) << std::string(10'000'000, '\x91');  // lists in lists
    EXPECT_FALSE(Preferences(file).Has("name"));
}

TEST_F(PreferencesFile, WhatOnlyCannotBeReadNowStays) {
    Preferences first(file);
    for (const char* key : {"name", "place"}) first.SetText(key, "old");
    ASSERT_TRUE(first.Save());
    std::filesystem::rename(file, folder / "away");
    // A folder under the file's name exists but cannot be read as a file. That is not damage, so
    // `Save` must refuse rather than replace something whose values are still unknown.
    std::filesystem::create_directory(file);

    Preferences preferences(file);
    preferences.SetText("name", "new");
    EXPECT_FALSE(preferences.Save());
    std::filesystem::remove(file);
    std::filesystem::rename(folder / "away", file);
    // Now the old file can be read, so the same object saves its new `name` together with the
    // `place` it had not seen before.
    EXPECT_TRUE(preferences.Save());
    const Preferences after(file);
    EXPECT_EQ(after.Text("name") + " " + after.Text("place"), "new old");
}

TEST_F(PreferencesFile, AFrameWithChangesSavesOnce) {
    Use(folder);
    Loop loop;
    Preferences::SaveIn(loop);
    // Checks that setting a value does not write it yet, then returns what the file holds after
    // one step.
    const auto write = [&](int level) {
        Preferences::Current().SetInt("level", level);
        EXPECT_NE(Preferences(file).Int("level"), level);
        loop.Step();
        return Preferences(file).Int("level");
    };
    EXPECT_EQ(write(1), 1);
    // Without the file, a needless save would show itself by creating it again.
    std::filesystem::remove(file);
    loop.Step();
    EXPECT_FALSE(std::filesystem::exists(file)) << "saved without a change";
    EXPECT_EQ(write(2), 2);
}

TEST(Addresses, OnlyThoseOfTheWebAreOpened) {
    std::vector<std::string> opened;
    const Device before = ThisDevice();
    // Says yes to whatever it gets, so a false below comes from `OpenAddress` itself, and `opened`
    // shows what was let through.
    ThisDevice().open = [&](const std::string& address) {
        opened.push_back(address);
        return true;
    };
    EXPECT_TRUE(OpenAddress("HTTPS://example.org/a?b=$(c)"));
    // Other schemes, something like a command option, a bare word, an empty text, a web address
    // inside another scheme, and one behind a space.
    for (const char* address : {"file:///etc/passwd", "--help", "http", "", "javascript:http://x", " http://a"})
        EXPECT_FALSE(OpenAddress(address)) << address;
    EXPECT_THAT(opened, ElementsAre("HTTPS://example.org/a?b=$(c)"));
    ThisDevice() = before;
}

TEST(SimulatedPlugins, AnswerFromAFileAndSendMessagesWithTheNextFrame) {
    Loop loop;
    Plugin::DeliverIn(loop);
    Plugin::SetCurrent(std::make_unique<SimulatedPlugin>(R"({
        "functions": {
            "getTotalSize": {"answer": 5000000000},
            "doLogin": {"messages": [{"FuncName": "OnLoginSuccess", "jsondata": {"uid": "7", "ip": "::1"}}]}},
        "permissions": {"MICROPHONE": "ask", "STORAGE": "refused"}})"));
    auto& plugin = dynamic_cast<SimulatedPlugin&>(Plugin::Current());
    std::vector<std::string> heard;
    plugin.onMessage.Add(this, [&](const std::string& message) { heard.push_back(message); });

    // A number in the file is answered as text, and one beyond 32 bits must keep all its digits.
    EXPECT_EQ(plugin.Call(PluginCall::Download, "getTotalSize"), "5000000000");
    EXPECT_EQ(plugin.Call(PluginCall::DoSdk, "doLogin"), "");
    EXPECT_TRUE(heard.empty());
    loop.Step();
    // `jsondata` is an object in the file but arrives as a string of JSON, hence the escaped
    // quotes.
    EXPECT_THAT(heard, ElementsAre(R"({"FuncName":"OnLoginSuccess","jsondata":"{\"uid\":\"7\",\"ip\":\"::1\"}"})"));
    EXPECT_THAT(plugin.Calls(), ElementsAre(SimulatedPlugin::Record{PluginCall::Download, "getTotalSize", ""},
                                            SimulatedPlugin::Record{PluginCall::DoSdk, "doLogin", ""}));

    for (const char* permission : {"MICROPHONE", "STORAGE"}) {
        EXPECT_FALSE(plugin.HasPermission(permission));
        // While no questions are shown, a permission marked `ask` is granted by the request
        // itself; a refused one stays refused.
        plugin.RequestPermission(permission);
    }
    EXPECT_TRUE(plugin.HasPermission("MICROPHONE"));
    EXPECT_FALSE(plugin.HasPermission("STORAGE"));
    // A permission the file does not mention counts as granted.
    EXPECT_TRUE(plugin.HasPermission("CAMERA"));
    // The listener refers to the local `heard`, so the plugin holding it must not stay current
    // after the test.
    Plugin::SetCurrent(std::make_unique<SimulatedPlugin>());
}

TEST(SimulatedPlugins, TellOfEachDamagedPartAndKeepTheOthers) {
    std::vector<std::string> lines;
    const LogSubscription subscription([&](const LogEntry& entry) { lines.push_back(entry.text); });
    SimulatedPlugin plugin(R"({"function": {}, "functions": {
        "a": {"delay": "soon"}, "b": {"mesages": []}, "c": {"answer": 3, "choices": {"Yes": {}, "No": {}}},
        "d": 4, "e": {"titel": "?", "choices": {"Yes": {"answer": 5}}}, "f": {"messages": "OnInit"}},
        "permissions": {"CAMERA": "maybe", "STORAGE": "refused"}})");
    const auto damaged = [](const std::string& where) { return testing::HasSubstr("damaged: " + where); };
    // Faults inside a choice come before those of its function, then the permissions, and the top
    // level last. `c` is sound and gives no line.
    EXPECT_THAT(lines, ElementsAre(damaged("a: "), damaged("b: there is no part mesages"), damaged("d: "),
                                   damaged("e.Yes: there is no part answer"), damaged("e: there is no part titel"),
                                   damaged("f: "), damaged("CAMERA: "), damaged("there is no part function")));
    EXPECT_EQ(plugin.Call(PluginCall::DoSdk, "c"), "3");
    EXPECT_FALSE(plugin.HasPermission("STORAGE"));
}

TEST(SimulatedPlugins, LetThePlayerDecide) {
    Loop loop;
    Plugin::DeliverIn(loop);
    Plugin::SetCurrent(std::make_unique<SimulatedPlugin>(R"({
        "functions": {
            "doLogin": {"title": "Who?", "choices": {
                "Anna": {"messages": [{"FuncName": "Anna"}], "delay": 0.25},
                "Cancel": {"messages": [{"FuncName": "Cancel"}]}}},
            "MICROPHONE": {"title": "May it listen?"}},
        "permissions": {"MICROPHONE": "ask"}})"));
    auto& plugin = dynamic_cast<SimulatedPlugin&>(Plugin::Current());
    std::vector<std::string> heard;
    plugin.onMessage.Add(this, [&](const std::string& message) { heard.push_back(message); });
    plugin.Call(PluginCall::DoSdk, "doLogin");
    EXPECT_FALSE(plugin.IsAsking()) << "nobody sees the question: the first answer counts";
    // The message is due after 0.25: not at 0.2, but at 0.3 with the next step.
    loop.Step(0.2f);
    EXPECT_TRUE(heard.empty());
    loop.Step(0.1f);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(R"({"FuncName":"Anna"})"));

    plugin.ShowQuestions();
    plugin.Call(PluginCall::DoSdk, "doLogin");
    // Together with the login this makes two questions, not three. The title of the second comes
    // from the function entry with the permission's name.
    for (int i = 0; i < 2; ++i) plugin.RequestPermission("MICROPHONE");
    EXPECT_EQ(plugin.Questions().size(), 2u) << "an open question is not asked again";
    EXPECT_EQ(plugin.Questions().front().title, "Who?");
    EXPECT_THAT(plugin.Questions().front().answers, ElementsAre("Anna", "Cancel"));
    EXPECT_EQ(plugin.Questions().back().title, "May it listen?");
    // Answers the question at the front, which then makes way for the next: first `Cancel` for the
    // login, then the refusal of the microphone.
    plugin.Decide(1);
    plugin.Decide(1);
    loop.Step(0.1f);
    EXPECT_THAT(heard, ElementsAre(R"({"FuncName":"Cancel"})"));
    plugin.RequestPermission("MICROPHONE");
    EXPECT_FALSE(plugin.IsAsking()) << "a refusal holds";
    EXPECT_FALSE(plugin.HasPermission("MICROPHONE"));
    Plugin::SetCurrent(std::make_unique<SimulatedPlugin>());
}

}  // namespace
