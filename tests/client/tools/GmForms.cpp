/*
 * Types lines into the console and follows them to where their first two characters send them: **
 * to the Lua scripts, ## to the described members of registered types, !! through a script to the
 * server, and @@ to a command of the client. Small Lua functions note their arguments, so a line's
 * effect can be read as calls, as log lines or as console text. The Ship type offers static and
 * instance members of differing visibility for the ## lookups.
 */
#include "client/core/Logger.h"
#include "client/net/NetManager.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/client/net/Eventually.h"
#include "tests/client/net/Peer.h"
#include "tests/client/tools/WithConsole.h"

using namespace client;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Cabin {
    int beds = 2;
    std::string name = "Captain";
    // The name is listed among the private members though C++ lets anyone read it. The lookup goes
    // by this description, and still finds it through an instance.
    BOOST_DESCRIBE_CLASS(Cabin, (), (beds), (), (name))
};

/// A ship with all kinds of members.
class Ship : public engine::Component {
public:
    static inline engine::Ref<Ship> Flagship;
    static inline engine::Ref<engine::WidgetInput> Login;
    static inline std::map<std::string, int> Ports = {{"Cork", 3}, {"Riga", 5}};
    static inline std::vector<int> Depths = {7, 8};
    static inline std::string Key = "1234";
    static int Count() { return 42; }
    float Speed() const { return 1.5f; }
    Cabin cabin;
    static void DescribeProperties(engine::PropertyList<Ship>& list) {
        // Key is public and static, so only this entry keeps it from being read by ##Ship.Key.
        list.Hide<&Ship::Key>();
        list.Add<&Ship::Count>("Count");
        // A getter that is not public can still be read through an instance, as Flagship.Speed
        // shows.
        list.Add<&Ship::Speed>("Speed").isPublic = false;
    }

private:
    static inline int Secret = 1;
    int mMasts = 3;
    BOOST_DESCRIBE_CLASS(Ship, (Component), (Flagship, Login, Ports, Depths, Key, cabin), (), (Secret, mMasts))
};

class GmForms : public WithConsole {
protected:
    GmForms() {
        engine::RegisterWidgetTypes(engine::Types::All());
        engine::Types::All().Add<Cabin>();
        // The type is found by its full name and also by the last part, Ship, alone.
        engine::Types::All().Add<Ship>("Fleet.Ship");
        // The level is static, so the destructor sets it back to Warning for later tests.
        Logger::LogLevel = Logger::LogLevelType::Debug;
        // The scripts only note what they are called with. OnSendGM stands where the game would
        // send a command on to the server.
        Run("function LA(...) Note('LA', ...) end function OnSendGM(kind, text) Note(kind, text) end");
    }
    ~GmForms() override { Logger::LogLevel = Logger::LogLevelType::Warning; }

    std::vector<std::string> CallsAfter(const std::string& line) {
        // Calls hands out only what was noted since it was last asked, so a result holds just the
        // calls of this line.
        console->PrintInput(line);
        return Calls();
    }
    std::vector<std::string> LogAfter(const std::string& line) {
        // Drops earlier log lines, so that the result belongs to this line alone.
        log.Take();
        console->PrintInput(line);
        return log.Take();
    }
};

TEST_F(GmForms, TwoStarsRunAScript) {
    EXPECT_THAT(CallsAfter("**LA"), ElementsAre("LA"));
    // Text after commas becomes arguments, and spaces around the line are ignored. A line with its
    // own brackets, as the next one, runs as Lua as it stands.
    EXPECT_THAT(CallsAfter(" **LA,1,'a b' "), ElementsAre("LA 1 a b"));
    EXPECT_THAT(CallsAfter("**LA(3, 4)"), ElementsAre("LA 3 4"));
    EXPECT_THAT(CallsAfter("**Note('x') Note('y')"), ElementsAre("x", "y"));
    EXPECT_EQ(Type("**LA"), "<color=#FFFFFF>> **LA\n</color>");

    // An error costs one line.
    EXPECT_THAT(LogAfter("**Nobody"), ElementsAre(HasSubstr("LuaGMCommand")));
    // With brackets the line is Lua, so the error names the missing function itself. The failed
    // line still enters the history, newest first.
    EXPECT_THAT(LogAfter("**Nobody()"), ElementsAre(HasSubstr("Nobody")));
    EXPECT_EQ(console->History().front(), "**Nobody()");
    // Without the script manager the line is answered in the log and does not fail.
    engine::DestroyNow(manager->GetNode());
    EXPECT_THAT(LogAfter("**LA"), ElementsAre(HasSubstr("No scripts run here.")));
}

TEST_F(GmForms, TwoHashesWriteAValueToTheLog) {
    // The instance members need a living object, reached through the static Flagship. From there
    // private ones such as mMasts can be read too.
    Ship::Flagship = engine::NewNode("Flagship")->Add<Ship>();
    // An empty list means that the path leads nowhere: an unknown member, a step beyond a plain
    // number, an unknown type or no path at all.
    struct Case {
        const char* line;
        std::vector<std::string> log;
    };
    for (const auto& [line, lines] : std::vector<Case>{
             {"##Ship.Count", {"plain 42"}},
             {"##Fleet.Ship.Count", {"plain 42"}},
             {"##Ship.Ports", {"plain Cork:3", "plain Riga:5"}},
             {"##Ship.Depths", {"plain 7", "plain 8"}},
             {"##Ship.Flagship.mMasts", {"plain 3"}},
             {"##Ship.Flagship.Speed", {"plain 1.5"}},
             {"##Ship.Flagship.cabin", {"plain Cabin"}},
             {"##Ship.Flagship.cabin.name", {"plain Captain"}},
             {"##Ship.Flagship.cabin.windows", {}},
             {"##Ship.Flagship.cabin.beds.more", {}},
             {"##Nobody.Ship.Count", {}},
             {"##", {}},
         })
        EXPECT_EQ(LogAfter(line), lines) << line;

    Ship::Login = engine::NewNode("Login")->Add<engine::WidgetInput>();
    Ship::Login->SetValue("1234");
    EXPECT_THAT(LogAfter("##Ship.Login.value"), ElementsAre("plain 1234"));
    // Once the field is a password, its value is no longer written to the log.
    Ship::Login->inputType = engine::WidgetInput::InputType::Password;
    EXPECT_THAT(LogAfter("##Ship.Login.value"), IsEmpty());

    // Members that cannot be read from the type itself go on to the commands.
    for (const char* line : {"##Ship", "##Ship.cabin", "##Ship.Secret", "##Ship.Key", "##Ship.Nobody"})
        EXPECT_EQ(Type(line), "<color=#FFFFFF>> " + std::string(line) + "\n</color>") << line;
    // A line that was answered in the log leaves no echo in the console.
    EXPECT_EQ(Type("##Ship.Count"), "");
    // A null reference counts as not readable, so the line goes on to the commands and is echoed.
    Ship::Flagship = nullptr;
    EXPECT_THAT(Type("##Ship.Flagship"), EndsWith("Flagship\n</color>"));
}

TEST_F(GmForms, TwoExclamationMarksGoToTheServersThroughTheScripts) {
    // Without a connection the line ends in the console and the scripts are not called.
    EXPECT_EQ(Type("!!gold,5"),
              "<color=#FFFFFF>> !!gold,5\n</color><color=#FF0000>> need connect to server frist!!\n</color>");
    EXPECT_THAT(Calls(), IsEmpty());

    Peer peer;
    const auto net = engine::NewNode("Net")->Add<NetManager>();
    NetClient::Connect(
        "127.0.0.1", peer.Port(), [] {}, [] {}, [] {});
    // The connection is made while the loop runs, so the loop is stepped, without game time
    // passing, until it is there.
    ASSERT_TRUE(Eventually([&] {
        loop.Step(0);
        return net->Connected();
    }));
    EXPECT_EQ(Type("!!gold,5 !!item,1,2"), "<color=#FFFFFF>> !!gold,5 !!item,1,2\n</color>");
    EXPECT_THAT(Calls(), ElementsAre("1 !!gold,5", "1 !!item,1,2"));
    // The line is cut at the exclamation marks. The table has no silver and the piece between the
    // four marks is empty, so both drop out and two calls remain.
    EXPECT_THAT(CallsAfter("!!item!!silver,1!!!!gold"), ElementsAre("1 !!item", "1 !!gold"));
    net->Stop();
}

TEST_F(GmForms, NamesOfTheTableCompleteInTheConsole) {
    EXPECT_EQ(GMCommand::mGms.size(), 5u);
    // The table lists gold twice, with types 1 and 4, yet the name has one entry here, of type
    // GMLogic.
    EXPECT_EQ(GMCommand::mGms.at("!!gold"), eGmCommandType::GMLogic);
    EXPECT_THAT(Type("HELP"), HasSubstr("**LA\n**LoadFile\n**PP\n!!gold\n!!item\n@@Moveto\n"));
    // Too few values bring the hint about the form before the error.
    EXPECT_THAT(LogAfter("@@Moveto 1,2"),
                ElementsAre("plain eg. @@Moveto -1,10,30", "error [Error] MoveTo command:1,2"));
    EXPECT_THAT(LogAfter("@@Moveto -1,10,30"), ElementsAre("error [Error] MoveTo command:-1,10,30"));
}

}  // namespace
