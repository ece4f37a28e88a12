/*
 * Plays both ends of a connection in one thread: scripts send through NetManager, while a Peer on
 * the same machine accepts the socket and reads the bytes back. The fixture sets up the protocol
 * rows, then the script callbacks, then LuaCall. Tests start a call from Lua and use Outcome for
 * what the scripts hear or Next for what the server receives; both have to step the loop, as
 * nothing moves on the socket otherwise. Addresses and ports in Define are shared by the whole
 * process, so tests that change them have to clean up.
 */
#include "client/codec/TarvoProtocol.h"
#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/net/BodyWrapper.h"
#include "client/net/CheckVersion.h"
#include "client/net/FrameCutter.h"
#include "client/net/NetManager.h"
#include "client/net/contracts/Contract.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/net/Eventually.h"
#include "tests/client/net/Peer.h"
#include "tests/client/scriptapi/Api.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr const char* TeamChat = "__RPC_Team_SendTeamMessage_ARG_ChatMessageContent_content__";

// A game with a NetManager and a server to talk to. Script callbacks turn each network event into
// a note, such as "check -2", that Calls returns.
class Messages : public WithApi {
protected:
    Messages() {
        net = engine::NewNode("Net")->Add<NetManager>();
        // A row holds an id, a type name and three parallel lists: field numbers, field names and
        // field types. Text is field 1 and Count field 2 of Note, which decides the tag bytes 0A
        // and 10 expected below.
        TarvoProtocol::Instance().SetRows({{1, "Note", {1, 2}, {"Text", "Count"}, {"string", "int32"}},
                                           {2, TeamChat, {1}, {"Content"}, {"Content"}},
                                           {3, "Content", {1}, {"Content"}, {"string"}}},
                                          {}, {});
        TarvoProtocol::Instance().Init();
        Run(R"(
            function OnConneted() Note('connected') end
            function OnConnectFault() Note('fault') end
            function OnDirectoryCheck(result) Note('check', result) end
            function OnDirectoryServerList(result) Note('list', result) end)");
        LuaCall::Init();
        // Drops what the setup has logged, because some tests count the lines exactly.
        log.Take();
    }

    void Connect() {
        // The port is given with a fraction, say 5000.5 for 5000, and the connection must still
        // reach the peer.
        Run("EngineFunction.ConnectToGate('127.0.0.1', " + std::to_string(peer.Port()) + ".5)");
        EXPECT_THAT(Outcome(), ElementsAre("connected"));
    }
    /// Results that the scripts hear of the connection.
    std::vector<std::string> Outcome() {
        // Calls hands over its notes and forgets them, so they are kept here once they are there.
        // The list stays empty if nothing is ever noted.
        std::vector<std::string> calls;
        Eventually([&] {
            loop.Step(0);
            peer.Accept();
            calls = Calls();
            return !calls.empty();
        });
        return calls;
    }
    /// The next frame that reaches the server, but for heartbeats.
    MessageFrame Next() {
        MessageFrame next;
        Eventually([&] {
            loop.Step(0);
            peer.Accept();
            cutter.End() += peer.Receive();
            // Stops at the first frame that counts. Frames that came in the same read, or half a
            // frame, stay in the cutter for the next call, so none is lost between two calls of
            // Next.
            while (const auto body = cutter.Next())
                if (const auto frame = ReadFrame(*body); frame->Type != ServiceBase::Ping) {
                    next = *frame;
                    return true;
                }
            return false;
        });
        return next;
    }

    engine::Ref<NetManager> net;
    Peer peer;
    FrameCutter cutter;
};

TEST_F(Messages, TablesLeaveInFramesOfTheirOwn) {
    Connect();
    // Numbers from Lua are fitted to the fields of the frame: -1 wraps to 4294967295 and 40007.9
    // is cut to 40007.
    Run("EngineFunction.NewNetCall(-1, 40007.9, 7, 'Note', {Text = 'hi', Count = 3})");
    const MessageFrame frame = Next();
    EXPECT_EQ(frame.PacketId, 4294967295u);
    EXPECT_EQ(frame.FuncId, 40007u);
    EXPECT_EQ(frame.ServiceType, 7);
    EXPECT_EQ(frame.Type, 1);
    // Tag 0A (field 1, with a length), length 2, "hi", then tag 10 (field 2, a plain number) and
    // 3.
    EXPECT_EQ(frame.Data, "\x0A\x02hi\x10\x03");

    // The lookup fails and is told to the server before the request goes out.
    Run("EngineFunction.NewNetCall(5, 6, 7, 'None', {})");
    // Two reports come before the request and have to be read off first. The request itself still
    // leaves with empty data, since an empty table has no key that could fail.
    EXPECT_EQ(Next().FuncId, 1999u);
    EXPECT_EQ(Next().FuncId, 1999u);
    const MessageFrame empty = Next();
    EXPECT_EQ(empty.FuncId, 6u);
    EXPECT_EQ(empty.PacketId, 5u);
    EXPECT_EQ(empty.Data, "");
}

// Errors of NewNetCall do not reach the script; the log alone tells of them. An unknown type and
// an unknown field of a known type start with different lines but end alike. The text '7' is not
// accepted as a number.
TEST_F(Messages, WhatCannotBeEncodedIsNotSent) {
    const struct {
        const char* arguments;
        std::vector<const char*> logged;
    } cases[] = {
        {"1, 6, 7, 'None', {a = 1}",
         {"GetProtoBufType not find type=None", "netsend not find key = a", "NewNetCall Error! FuncId=6 type=None",
          "gettable error"}},
        {"1, 6, 7, 'Note', {a = 1}",
         {"name =Note,index=a", "netsend not find key = a", "NewNetCall Error! FuncId=6 type=Note", "gettable error"}},
        {"1, 6, '7', 'Note', {}", {"NewNetCall Error! FuncId=6 type=", "bad argument #3"}},
        {"1, 6, 7, 'Note'", {"NewNetCall Error! FuncId=6 type=Note", "bad argument #5"}},
    };
    for (const auto& test : cases) {
        EXPECT_FALSE(Raises("NewNetCall(" + std::string(test.arguments) + ")"));
        const auto lines = log.Take();
        // Has to stop the test on a mismatch, because the loop below indexes both lists by the
        // same i.
        ASSERT_EQ(lines.size(), test.logged.size()) << test.arguments;
        for (std::size_t i = 0; i < lines.size(); ++i) EXPECT_THAT(lines[i], HasSubstr(test.logged[i]));
    }
}

// Colon, semicolon and the full-width semicolon part host and port, and a space before the port is
// allowed. The full-width colon is no separator. A missing port, a second port, a letter among the
// digits or an empty address gives -1.
TEST_F(Messages, TheGateIsReadFromTheAnswerOfTheDirectory) {
    const std::string port = std::to_string(peer.Port());
    const std::pair<std::string, const char*> cases[] = {
        {"127.0.0.1:" + port, "list 0"},   {"127.0.0.1;" + port, "list 0"},
        {"127.0.0.1； " + port, "list 0"}, {"127.0.0.1：" + port, "list -1"},
        {"127.0.0.1:", "list -1"},         {"127.0.0.1:7000:7001", "list -1"},
        {"127.0.0.1:70a0", "list -1"},     {"", "list -1"},
    };
    for (const auto& [address, result] : cases) {
        Define::gameVersionAddress = address;
        Run("EngineFunction.ConnectToServerList()");
        EXPECT_THAT(Outcome(), ElementsAre(result)) << address;
        // Ends the connection, so that the next address starts afresh.
        Run("EngineFunction.StopToGate()");
    }
    Define::gameVersionAddress.clear();
}

TEST_F(Messages, NobodyIsAskedWhileUpdatesAreOff) {
    engine::NewNode("Settings")->Add<GameSetting>()->UpdateEnable = false;
    Run("EngineFunction.ConnectToDirectory()");
    // The loop is not stepped here: the answer 0 comes within the call itself, without a
    // connection.
    EXPECT_THAT(Calls(), ElementsAre("check 0"));
    EXPECT_EQ(NetManager::client->GetState(), SocketState::None);
}

TEST_F(Messages, OnlyTheNewestQuestionForTheVersionIsAnswered) {
    engine::NewNode("Settings")->Add<GameSetting>()->IsPrintTestLog = true;
    engine::NewNode("Game")->Add<PlainGame>();
    // Define outlives the test, so the old port is kept and put back at the end.
    const int port = std::exchange(Define::DirectoryPort, peer.Port());
    Define::directoryAddresses.TestDirectoryIP = "127.0.0.1";
    Run("EngineFunction.ConnectToDirectory()");
    EXPECT_EQ(Next().FuncId, CheckVersionFunction);
    // Time passes in steps of a tenth of a second, ten to the second, instead of one jump.
    const auto pass = [&](int seconds) {
        for (int i = 0; i < 10 * seconds; ++i) loop.Step(0.1f);
    };
    Run("EngineFunction.StopToGate()");
    pass(4);
    Run("EngineFunction.ConnectToDirectory()");
    EXPECT_EQ(Next().FuncId, CheckVersionFunction);
    pass(8);  // now the first one has had its ten seconds
    // The first question is now 12 seconds old and the second 8. A wait left over from the first
    // would have noted something by now; 4 seconds later the second one runs out, and is heard
    // once.
    EXPECT_THAT(Calls(), IsEmpty());
    pass(4);
    EXPECT_THAT(Calls(), ElementsAre("check -2"));

    // Nor does anybody hear of the last question once they try again, even if the next connection fails.
    Run("EngineFunction.ConnectToDirectory()");
    EXPECT_EQ(Next().FuncId, CheckVersionFunction);
    // Nothing is expected to listen on port 1. The empty list below also means that no "fault" is
    // noted.
    Define::DirectoryPort = 1;
    Run("EngineFunction.ConnectToDirectory()");
    pass(12);
    EXPECT_THAT(Calls(), IsEmpty());
    Define::DirectoryPort = port;
}

TEST_F(Messages, ScriptsCanTestTheEncoding) {
    // Four bytes are read with the highest first: 1 * 256 + 2 = 258. The result is signed, so FF
    // FF FF FE gives -2, and three bytes are an error.
    EXPECT_EQ(Call("GetInt('\\0\\0\\1\\2')"), "258");
    EXPECT_EQ(Call("GetInt('\\255\\255\\255\\254')"), "-2");
    EXPECT_TRUE(Raises("GetInt('abc')"));
    Run(R"(
        function ProtoBuftoTest(class, message) Note(class, message.Text, message.Count) end
        EngineFunction.ProtoBufSerialize('Note', {Text = 'a', Count = 2})
        EngineFunction.SetLogSendServer(2))");
    // The message has been encoded and decoded again before the script's function gets it,
    // together with the name of its type.
    EXPECT_THAT(Calls(), ElementsAre("Note a 2"));
    EXPECT_FALSE(Logger::IsSendErrorMsgToServer);
    Run("EngineFunction.SetLogSendServer(1)");
    EXPECT_TRUE(Logger::IsSendErrorMsgToServer);
    EXPECT_FALSE(Raises("LuaToProtoBuff(1, 'Note', {Count = 2})"));
    // With 1 as first argument this text is refused, though a number passed; with 0 the same table
    // is accepted.
    EXPECT_TRUE(Raises("LuaToProtoBuff(1, 'Note', {Text = 'a'})"));
    EXPECT_FALSE(Raises("LuaToProtoBuff(0, 'Note', {Text = 'a'})"));
}

}  // namespace
