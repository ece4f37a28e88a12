/*
 * Checks how requests, replies, chat messages, voice clips and error reports pass through
 * NetManager. The fixture sets up a manager, a small protocol table and Lua scripts that note what
 * they hear. Some tests connect to a Peer and look at what crosses a real socket; others hand a
 * frame straight to the client's receive action and need no connection. Waiting requests and
 * timers go on only while the loop is stepped, so the tests step it themselves.
 */
#include <gmock/gmock.h>

#include "client/core/Logger.h"
#include "client/core/TimeDispatcher.h"
#include "client/net/BodyWrapper.h"
#include "client/net/CheckVersion.h"
#include "client/net/FrameCutter.h"
#include "client/net/NetManager.h"
#include "client/net/Registration.h"
#include "client/net/VoiceClips.h"
#include "client/net/contracts/Contract.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/net/Eventually.h"
#include "tests/client/net/Peer.h"
#include "tests/client/net/Scripts.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// SetUp maps this function number to the Chat type, so the scripts get its frames as decoded
// messages.
constexpr std::uint32_t AllChat = 18510;
constexpr const char* AllChatClass = "__RPC_Broadcast_SGBroadcastChatMessage_ARG_ChatMessageContent_content__";

class Requests : public testing::Test {
protected:
    void SetUp() override {
        RegisterNet(engine::Types::All());
        manager = engine::NewNode("net")->Add<NetManager>();
        // The event is static and outlives the fixture, so TearDown has to take out this handler,
        // which captures `this`.
        NetManager::onVoiceClip.Add(
            this, [this](const std::string& key, const std::string& pcm) { clips.emplace_back(key, pcm); });
        // A row holds a type's id, name, field numbers, field names and field types. The last list
        // maps function numbers to types: 3 and 5024 share Note, and 4 names a type that no row
        // defines, which FramesFindTheirWay needs.
        TarvoProtocol::Instance().SetRows(
            {{1, "Chat", {1}, {"Content"}, {"ChatContent"}},
             {2,
              "ChatContent",
              {1, 3, 5, 6, 8, 9, 10, 13},
              {"Text", "Level", "Head", "Frame", "Sound", "SoundKey", "From", "Kind"},
              {"string", "int32", "int32", "int32", "bytes", "string", "uint64", "int32"}},
             {3, "Note", {1}, {"Text"}, {"string"}}},
            {}, {{AllChat, "Chat"}, {3, "Note"}, {4, "Missing"}, {5024, "Note"}});
        TarvoProtocol::Instance().Init();
    }
    void TearDown() override { NetManager::onVoiceClip.Remove(this); }

    // Steps the loop until the client reports its connection and the peer has taken it. The peer
    // is asked only once `connected` is set, as && stops at the first false.
    void Connect() {
        bool connected = false;
        NetClient::Connect("127.0.0.1", peer.Port(), [&] { connected = true; }, {}, {});
        ASSERT_TRUE(Eventually([&] {
            loop.Step(0);
            return connected && peer.Accept();
        }));
        // The callback refers to the local `connected`, so it must not be left behind when this
        // returns.
        NetManager::client->onConnectedAction = {};
    }
    // Sends a version check and keeps its routine in `handle`, which the next call overwrites. A
    // timeout of 0 means the usual one, which is longer than three seconds, as
    // GiveUpOnTheFixedClock shows.
    std::shared_ptr<CheckVersionOutMessage> Ask(double timeout = 0) {
        auto request = DirectoryServiceInterfaceExtension::CheckVersion(manager, "zh", "Android", "demo", "1.0", "7");
        handle = request->SendAndWaitUntilDone(std::chrono::duration<double>(timeout));
        return request;
    }
    // Goes in steps of 0.1 seconds rather than one leap, so 1.1 takes about eleven steps and each
    // wait ends close to its time.
    void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f) loop.Step(0.1f);
    }
    void Receive(const MessageFrame& frame) { NetManager::client->revcMessageAction(frame); }

    /// The frames that have reached the server, without heartbeats.
    std::vector<MessageFrame> AtServer() {
        std::vector<MessageFrame> frames;
        // Lives across the turns below, so a frame may arrive in pieces. The wait ends with the
        // first turn that brings anything but a heartbeat; what comes later needs another call.
        FrameCutter cutter;
        Eventually([&] {
            loop.Step(0);
            cutter.End() += peer.Receive();
            while (const auto body = cutter.Next())
                if (const auto frame = ReadFrame(*body); frame->Type != ServiceBase::Ping) frames.push_back(*frame);
            return !frames.empty();
        });
        return frames;
    }

    static std::string Answer() {
        Contract reply("__RPC_Directory_CheckVersion_RET_VersionInfo__");
        Contract& info = reply.SetMessage("ReturnValue");
        info.SetNumber("SmallVersion", 12);
        info.SetText("ResourceURL", "res/12");
        info.SetNumber("HasNewVersion", 1);
        return reply.Encode();
    }
    static std::string Chat(const std::string& clip) {
        Contract chat(AllChatClass);
        Contract& content = chat.SetMessage("Content");
        content.SetText("Content", "hi");
        // As an unsigned number of 64 bits this is 18446744073709551615, the text with which the
        // clip's key has to begin.
        content.SetNumber("characterId", -1);
        content.SetText("SoundData", clip);
        return chat.Encode();
    }

    // Members are built in this order and destroyed in reverse, so the loop is there before the
    // scripts' node and goes after it.
    engine::Loop loop;
    engine::Ref<NetManager> manager;
    engine::RoutineHandle handle;
    Peer peer;
    // A frame that is passed on undecoded is noted as the word 'frame'. A decoded message is noted
    // as its text and four numbers: 'hi 3/2/7/9' is function 3, type 2, packet 7 and error 9.
    // `key` keeps the sound key of the last one.
    Scripts scripts{R"(
        function RecvMessage(frame) heard[#heard + 1] = 'frame' end
        function newRecvMessage(message, funcId, kind, packet, error)
            local content = message.Content or message
            heard[#heard + 1] = content.Text .. ' ' .. table.concat({funcId, kind, packet, error}, '/')
            key = content.SoundKey
        end)"};
    std::vector<std::pair<std::string, std::string>> clips;
};

TEST_F(Requests, GetTheirReply) {
    Connect();
    const auto request = Ask();
    const auto sent = AtServer();
    ASSERT_EQ(sent.size(), 1u);
    // Each field is a tag, a length and the text: 0x0A is field 1 with a length, and 2 counts the
    // letters of "zh". The literal is split because a hex escape would swallow letters that are
    // digits too, such as the A of "Android".
    EXPECT_EQ(sent[0].Data,
              "\x0A\x02zh\x12\x07"
              "Android\x1A\x04"
              "demo\x22\x03"
              "1.0\x2A\x01"
              "7");
    EXPECT_EQ(sent[0].ServiceType, 8);
    EXPECT_EQ(sent[0].PacketId, request->Frame().PacketId);

    std::string bytes;
    // The reply has to repeat both the function and the packet id of the request, or the request
    // goes on waiting.
    WriteFrame(bytes, {.Type = 2, .FuncId = CheckVersionFunction, .PacketId = sent[0].PacketId, .Data = Answer()},
               true);
    peer.Send(bytes);
    ASSERT_TRUE(Eventually([&] {
        loop.Step(0);
        return !handle.IsRunning();
    }));
    EXPECT_EQ(request->State(), MessageState::Reply);
    EXPECT_EQ(request->ErrorCode, 0u);
    EXPECT_EQ(request->Response()->smallVersion, 12);
    EXPECT_THAT(request->Response()->resourceUrls, ElementsAre("res/12"));
}

// An error code alone still makes a reply. A payload that is lost or cannot be decoded makes an
// error, with 1004 unless the server sent a code of its own. A frame for another function leaves
// the request waiting although its packet id fits.
TEST_F(Requests, EndHoweverTheReplyLooks) {
    struct Case {
        const char* what;
        MessageFrame reply;
        MessageState state;
        std::uint32_t error;
    };
    // "\x0A\x7F" announces a field of 127 bytes and then ends, so it cannot be decoded.
    const Case cases[] = {
        {"an error code", {.FuncId = CheckVersionFunction, .Error = 5}, MessageState::Reply, 5},
        {"no message", {.FuncId = CheckVersionFunction, .Data = "\x0A\x7F"}, MessageState::Error, 1004},
        {"no message and an error code",
         {.FuncId = CheckVersionFunction, .Error = 5, .Data = "\x0A\x7F"},
         MessageState::Error,
         5},
        {"a lost payload", {.FuncId = CheckVersionFunction, .IsDamaged = true}, MessageState::Error, 1004},
        {"the reply to a script", {.FuncId = 5024}, MessageState::Sent, 0},
    };
    for (const Case& one : cases) {
        const auto request = Ask();
        MessageFrame reply = one.reply;
        reply.PacketId = request->Frame().PacketId;
        Receive(reply);
        // The routine that waits for the request needs a step in which to end.
        loop.Step(0);
        EXPECT_EQ(request->State(), one.state) << one.what;
        EXPECT_EQ(request->ErrorCode, one.error) << one.what;
        EXPECT_EQ(handle.IsRunning(), one.state == MessageState::Sent) << one.what;
        EXPECT_FALSE(request->Response()) << one.what;
    }
}

// Looks at about 1.1, 3.3 and 10.8 seconds. The request with three seconds has run out at the
// second look; the one with the usual time is still waiting there and has run out by the third.
TEST_F(Requests, GiveUpOnTheFixedClock) {
    const auto usual = Ask();
    const auto quick = Ask(3);
    Pass(1.1f);
    EXPECT_EQ(manager->WaitingMessageCount, 2);
    Pass(2.2f);
    EXPECT_EQ(usual->State(), MessageState::Sent);
    EXPECT_EQ(quick->State(), MessageState::Timeout);
    Pass(7.5f);
    EXPECT_EQ(usual->State(), MessageState::Timeout);
    // Too late, and of no interest to the scripts.
    Receive({.FuncId = CheckVersionFunction, .PacketId = usual->Frame().PacketId});
    EXPECT_EQ(usual->State(), MessageState::Timeout);
    EXPECT_EQ(scripts.Heard(), "");
}

TEST_F(Requests, AnswerTheRootObject) {
    const auto check = AskForVersion("zh", "Android", "demo", "1.0", "7");
    EXPECT_FALSE(check->isDone);
    // The check does not show its request, so the packet id is worked out: this call takes the
    // next number, and the request has the one before. Nothing else may take a number in between.
    const auto last = OutMessage::GetUniquePacketId() - 1;
    Receive({.FuncId = CheckVersionFunction, .PacketId = last, .Data = Answer()});
    loop.Step(0);
    loop.Step(0);
    EXPECT_TRUE(check->isDone && check->hasReply);
    EXPECT_EQ(check->reply->hasNewVersion, 1);
}

// Of nine frames three leave a note: two come through undecoded, then the one whose payload can be
// read. The rest are dropped without a word: a function that only C++ asks for, a damaged payload,
// a type that is not defined, a function that is not listed and data that breaks off.
TEST_F(Requests, FramesFindTheirWay) {
    const std::string note = "\x0A\x02hi";
    for (const MessageFrame& frame :
         {MessageFrame{.Type = 6, .FuncId = 3}, MessageFrame{.Type = 6}, MessageFrame{.Type = 2},
          MessageFrame{.Type = 2, .FuncId = 3, .PacketId = 7, .Error = 9, .Data = note},
          MessageFrame{.Type = 6, .FuncId = CheckVersionFunction},
          MessageFrame{.Type = 2, .FuncId = 3, .IsDamaged = true}, MessageFrame{.Type = 2, .FuncId = 4},
          MessageFrame{.Type = 2, .FuncId = 5}, MessageFrame{.Type = 2, .FuncId = 3, .Data = "\x0A\x7F"}})
        Receive(frame);
    EXPECT_EQ(scripts.Heard(), "frame, frame, hi 3/2/7/9");
}

// A clip within a chat goes to onVoiceClip under a new key, and the script finds the same key in
// SoundKey. The key begins with the sender's id, yet two clips of one sender must not share it. A
// clip that was asked for by key keeps that key.
TEST_F(Requests, VoiceClipsAreStoredUnderKeysOfTheirOwn) {
    for (const char* pcm : {"first", "second"}) {
        Receive({.Type = 2, .FuncId = AllChat, .Data = Chat(Wrap(pcm))});
        EXPECT_EQ(scripts.Heard(), "hi 18510/2/0/0");
        EXPECT_EQ(scripts.Get("key"), clips.back().first);
        EXPECT_EQ(clips.back().second, pcm);
    }
    EXPECT_NE(clips[0].first, clips[1].first);
    EXPECT_EQ(clips[0].first.substr(0, 20), "18446744073709551615");

    Contract asked("__RPC_Chat_GetChatCitySound_RET_GetChatCitySoundMessage__");
    asked.SetMessage("ReturnValue").SetText("SoundKey", "k");
    // The second SetMessage has to give the same inner message again, or the key set above would
    // be lost.
    asked.SetMessage("ReturnValue").SetText("bytes", Wrap("third"));
    Receive({.FuncId = 5024, .Data = asked.Encode()});
    EXPECT_EQ(clips.back(), (std::pair<std::string, std::string>{"k", "third"}));
}

// The text reaches the scripts with each of these four clips; just the key stays empty and no clip
// is announced.
TEST_F(Requests, ABadVoiceClipLeavesTheChatAlone) {
    LogCapture log;
    for (const std::string clip : {"", "x", "xx", "\x7F\x7F\x7F\x7F\x01"}) {
        Receive({.Type = 2, .FuncId = AllChat, .Data = Chat(clip)});
        EXPECT_EQ(scripts.Heard(), "hi 18510/2/0/0");
        EXPECT_EQ(scripts.Get("key"), "");
        // One byte or none means that there is no clip.
        EXPECT_EQ(log.Take().empty(), clip.size() < 2) << clip;
    }
    EXPECT_THAT(clips, IsEmpty());
}

TEST_F(Requests, ARecordedClipTravelsWithTheSixKindsOfChat) {
    const std::pair<std::uint32_t, const char*> kinds[] = {
        {5020, "__RPC_Chat_SendChatCityMessage_ARG_ChatCityInfo_info_ChatMessageContent_content__"},
        {40007, "__RPC_Team_SendTeamMessage_ARG_ChatMessageContent_content__"},
        {1355, "__RPC_Logic_SendAllianceMessage_ARG_ChatMessageContent_content__"},
        {19252, "__RPC_Fight_SendChatFightMessage_ARG_ChatMessageContent_content__"},
        {31011, "__RPC_ChatGroup_CommunicationGroupMessage_ARG_ChatMessageContent_content_uint64_toId__"},
        {40006, "__RPC_Friend_CommunicationFriendMessage_ARG_ChatMessageContent_content_uint64_toId__"},
    };
    // The length of 2.9 is sent as the whole number 2. An empty clip gives the message back byte
    // for byte, and so does a function outside this list, such as 1999, even if its data is no
    // message at all.
    for (const auto& [function, className] : kinds) {
        Contract plain(className);
        plain.SetMessage("Content").SetText("Content", "hi");
        const Contract chat = Contract::Decode(className, AttachVoiceClip(function, plain.Encode(), "pcm", 2.9));
        EXPECT_EQ(Unwrap(chat.Message("Content")->Text("SoundData"), 10), "pcm") << className;
        EXPECT_EQ(chat.Message("Content")->Number("SoundTime"), 2);
        EXPECT_EQ(AttachVoiceClip(function, plain.Encode(), "", 0), plain.Encode());
    }
    EXPECT_EQ(AttachVoiceClip(1999, "anything", "pcm", 2), "anything");
}

// Fifty million bytes are wrapped and 1,024,000 come out, so the limit holds for what is unpacked,
// however small it was when packed.
TEST_F(Requests, AVoiceClipIsNoLongerThanARecording) {
    Receive({.Type = 2, .FuncId = AllChat, .Data = Chat(Wrap(std::string(50'000'000, 's')))});
    ASSERT_EQ(clips.size(), 1u);
    EXPECT_EQ(clips[0].second.size(), 1'024'000u);
}

TEST_F(Requests, ErrorsAreToldToTheServer) {
    Connect();
    Logger::Error("wrong {0}", 7);
    const auto sent = AtServer();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].FuncId, 1999u);
    const auto read = [](const MessageFrame& frame) {
        return Contract::Decode("__RPC_Logic_ClientErrorMessage_ARG_int32_errorType_string_errorMsg__", frame.Data);
    };
    const Contract told = read(sent[0]);
    EXPECT_EQ(told.Number("ErrorType"), 3);
    EXPECT_THAT(told.Text("ErrorMsg"), testing::StartsWith("wrong 7"));

    // The character takes three bytes in UTF-8, so the text has 2,100,000. Without compression
    // that size counts in full. Wherever the report is cut, it has to end between two characters,
    // and the connection has to survive it.
    NetManager::client->mCompress = false;
    std::string text;
    for (int i = 0; i < 700'000; ++i) text += "错";
    Logger::Error("{0}", text);
    EXPECT_TRUE(manager->Connected());
    EXPECT_TRUE(read(AtServer().back()).Text("ErrorMsg").ends_with("错")) << "no half character";
}

TEST_F(Requests, ErrorsDoNotKeepRequestsWaiting) {
    Connect();
    // More than a million bytes of reports in one go. Fewer than 20,000 may wait to be sent, so
    // that the request behind them still arrives with the first frames that the server sees.
    for (int i = 0; i < 5000; ++i) Logger::Error("wrong {0}", std::string(200, 'x'));
    EXPECT_TRUE(manager->Connected());
    EXPECT_LT(NetManager::client->WaitingBytes(), 20'000u);
    Ask();
    EXPECT_EQ(AtServer().back().FuncId, CheckVersionFunction);
}

TEST_F(Requests, ANewManagerTakesOverTimersAndConnection) {
    int rings = 0;
    TimeInstance::instance().RegisterTimedEvent(std::chrono::seconds(1), [&] { ++rings; });
    loop.Step(1.1f);
    EXPECT_EQ(rings, 1);
    const auto old = manager;
    manager = engine::NewNode("net")->Add<NetManager>();
    Connect();
    // The old manager goes only after the new one has connected, and its end must leave that
    // connection open.
    engine::DestroyNow(old);
    EXPECT_TRUE(manager->Connected());
    Logger::Error("still told");
    EXPECT_EQ(AtServer().size(), 1u);
}

}  // namespace
