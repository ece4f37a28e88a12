/*
 * Drives a ClientBase against a Peer on the local machine, over real sockets but with game time
 * that the tests move by hand. The handlers of the client write into one list of events, whose
 * order is what most tests check. Nothing happens in the client on its own: connecting, receiving
 * and timing out need update(), so the helpers call it while they wait. The cases cover the start
 * of a connection, failures to connect, broken input, heartbeats and the ways a connection ends.
 */
#include <gmock/gmock.h>

#include "client/net/Cipher.h"
#include "client/net/ClientBase.h"
#include "client/net/FrameCutter.h"
#include "engine/run/Loop.h"
#include "tests/client/net/Eventually.h"
#include "tests/client/net/Hex.h"
#include "tests/client/net/Peer.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The false leaves the body unwrapped, so frames can be joined by plain addition and searched for
// in what was sent.
std::string Bytes(const MessageFrame& frame) {
    std::string bytes;
    WriteFrame(bytes, frame, false);
    return bytes;
}

class Connections : public testing::Test {
protected:
    void SetUp() override {
        client.onConnectedAction = [this] { events.push_back("connected"); };
        client.onConnectFaultAction = [this] { events.push_back("fault"); };
        client.onDisconnectedAction = [this] { events.push_back("disconnected"); };
        // A message is noted by its FuncId alone, so a test tells messages apart by giving them
        // different numbers.
        client.onRecvMessage = [this](const MessageFrame& frame) { events.push_back(std::to_string(frame.FuncId)); };
    }
    // Client and peer share one thread, so the wait for the peer to accept has to keep updating
    // the client too. The second wait is for the client to notice that it is connected.
    void Connect(Peer& to) {
        client.connect("127.0.0.1", to.Port());
        ASSERT_TRUE(Eventually([&] {
            client.update();
            return to.Accept();
        }));
        ASSERT_TRUE(Eventually([&] {
            client.update();
            return client.isConnected();
        }));
    }
    // Looks only at the newest event. If the same event may already be the last one, clear the
    // list before waiting, or this succeeds at once.
    bool Happens(const std::string& event) {
        return Eventually([&] {
            client.update();
            return !events.empty() && events.back() == event;
        });
    }
    /// Passes game time with an update at its end.
    void Pass(float seconds) {
        loop.Step(seconds);
        client.update();
    }
    // Updates once so that waiting data can leave, then waits for the first bytes to arrive. It
    // returns an empty text if none come before the wait runs out.
    std::string Sent() {
        client.update();
        std::string bytes;
        Eventually([&] { return !(bytes += peer.Receive()).empty(); });
        return bytes;
    }

    engine::Loop loop;
    ClientBase client;
    Peer peer;
    std::vector<std::string> events;
};

TEST_F(Connections, BeginWithAHeartbeatAfterTheNews) {
    // A message sent from within the handler goes out ahead of the first heartbeat.
    client.onConnectedAction = [this] { client.sendMessage({.Type = 1, .FuncId = 5}); };
    CBCKeyChain::setKeyChain(std::string(16, 'k'), std::string(16, 'v'));
    Connect(peer);
    const std::string bytes = Sent();
    // Four bytes of length and a body of seven make eleven, so the heartbeat begins at offset 11.
    EXPECT_EQ(ToHex(bytes.substr(0, 11)), "00 00 00 07 02 00 01 00 00 00 05");
    // The heartbeat carries the local time: tag 4, and the mark of a local date.
    EXPECT_EQ(ToHex(bytes.substr(11, 8)), "00 00 00 0C 10 00 07 04");
    // The heartbeat's twelve bytes are three of header, the tag and eight of time. Byte 19 is the
    // first of those eight, and its two top bits must read 10.
    EXPECT_EQ(bytes[19] & 0xC0, 0x80);
    // The key set before connecting must be gone: a new connection does not go on with an old key.
    EXPECT_FALSE(CBCKeyChain::isCanUse());
}

TEST_F(Connections, TellWhenTheyCannotBegin) {
    // The peer lives only until the end of this statement, so afterwards nobody listens at its
    // port.
    const int port = Peer().Port();
    struct Case {
        std::string host;
        int port;
    };
    // The last is longer than a name may be, so that nobody is asked for it.
    for (const Case& one : {Case{"127.0.0.1", port}, Case{"", -1}, Case{std::string(64, 'x'), 80}}) {
        events.clear();
        client.connect(one.host, one.port);
        // connect() itself reports nothing, even for arguments that cannot work. The fault comes
        // with a later update, so callers need not expect a handler to run inside connect().
        EXPECT_THAT(events, IsEmpty());
        EXPECT_TRUE(Happens("fault")) << one.host << one.port;
        EXPECT_EQ(client.GetState(), SocketState::None);
    }
}

TEST_F(Connections, DropWhatIsSentTooEarly) {
    client.connect("127.0.0.1", peer.Port());
    client.sendMessage({.Type = 1, .FuncId = 99});
    Connect(peer);
    EXPECT_EQ(Sent().find(Bytes({.Type = 1, .FuncId = 99})), std::string::npos);
}

TEST_F(Connections, AMessageMayLeadElsewhere) {
    Connect(peer);
    Peer gate;
    events.clear();
    // The handler leaves the connection while two more of its messages are waiting. These belong
    // to the old connection and must not be delivered once the client has turned to the new one,
    // nor may the change be told as "disconnected".
    client.onRecvMessage = [&](const MessageFrame& frame) {
        events.push_back(std::to_string(frame.FuncId));
        client.connect("127.0.0.1", gate.Port());
    };
    peer.Send(Bytes({.FuncId = 1}) + Bytes({.FuncId = 2}) + Bytes({.FuncId = 3}));
    EXPECT_TRUE(Happens("1"));
    EXPECT_TRUE(Happens("connected"));
    EXPECT_TRUE(gate.Accept());
    client.update();
    EXPECT_THAT(events, ElementsAre("1", "connected"));
    EXPECT_TRUE(client.isConnected());
}

TEST_F(Connections, SurviveABurst) {
    Connect(peer);
    int seen = 0;
    client.onRecvMessage = [&](const MessageFrame&) { ++seen; };
    // A frame takes 75 bytes: 4 of length, 3 of header, 4 each for FuncId and payload length, and
    // 60 of payload. The burst is therefore 20,000 frames.
    const std::string frame = Bytes({.FuncId = 1, .Data = std::string(60, 'x')});
    std::string burst;
    int sent = 0;
    for (; burst.size() < 1'500'000; ++sent) burst += frame;
    // The client is updated while the peer sends. Otherwise the socket buffers would fill up and
    // the single thread would wait for itself.
    peer.Send(burst, [&] { client.update(); });
    EXPECT_TRUE(Eventually([&] {
        client.update();
        return seen == sent;
    }));
    EXPECT_TRUE(client.isConnected());
}

TEST_F(Connections, OneBadMessageDoesNotEndThem) {
    Connect(peer);
    client.onRecvMessage = [&](const MessageFrame& frame) {
        if (frame.FuncId == 1) throw std::runtime_error("unreadable");
        events.push_back(std::to_string(frame.FuncId));
    };
    // The mark 40 says the body is wrapped, and its header claims nearly 4 GiB from one byte. The
    // length of the frame is sound, so the next frame can still be found.
    const std::string brokenWrapper = FromHex("40 00 00 05 FF FF FF FF 00");
    peer.Send(Bytes({.FuncId = 1}) + brokenWrapper + Bytes({.FuncId = 2}));
    EXPECT_TRUE(Happens("2"));
    EXPECT_TRUE(client.isConnected());
}

TEST_F(Connections, EndWithWhatMakesNoSense) {
    struct Case {
        const char* what;
        std::string bytes;
    };
    // The first length has its top bit set and so is negative. The second body has two bytes,
    // fewer than the three each body begins with. After either, the stream cannot be followed any
    // further.
    const Case cases[] = {{"an impossible length", FromHex("80 00 00 01 00")},
                          {"half a body", FromHex("00 00 00 02 00 00")}};
    for (const Case& one : cases) {
        Connect(peer);
        peer.Send(Bytes({.FuncId = 7}) + one.bytes);
        EXPECT_TRUE(Happens("disconnected")) << one.what;
        // The good message in front of the damage is still delivered, and before the news of the
        // end.
        EXPECT_EQ(events.at(events.size() - 2), "7");
        EXPECT_FALSE(client.isConnected());
    }
}

TEST_F(Connections, DeliverWhatCameBeforeTheEnd) {
    Connect(peer);
    peer.Send(Bytes({.FuncId = 4}));
    peer.Close();
    EXPECT_TRUE(Happens("disconnected"));
    Connect(peer);
    // An abrupt reset is told just like an orderly close, with a single event.
    peer.Reset();
    EXPECT_TRUE(Happens("disconnected"));
    EXPECT_THAT(events, ElementsAre("connected", "4", "disconnected", "connected", "disconnected"));
}

TEST_F(Connections, BeatEveryFiveSecondsAfterAnAnswer) {
    Connect(peer);
    // Takes the first heartbeat out of the way, so that what is received later can only be a new
    // one.
    Sent();
    peer.Send(Bytes({.Type = 7, .FuncId = 1}));
    ASSERT_TRUE(Happens("1"));
    // At exactly five seconds after the answer nothing is sent yet; the next tenth brings the
    // heartbeat. From there the answer may take ten seconds: 9.9 are borne, 10.1 are not.
    Pass(5);
    EXPECT_EQ(peer.Receive(), "");
    Pass(0.1f);
    EXPECT_NE(Sent(), "");
    Pass(9.9f);
    EXPECT_TRUE(client.isConnected());
    Pass(0.2f);
    EXPECT_EQ(events.back(), "disconnected");
}

TEST_F(Connections, SurviveAStallWhenTheAnswerIsThere) {
    Connect(peer);
    peer.Send(Bytes({.Type = 14, .FuncId = 1}));
    // Gives the bytes time to reach the client's socket, since the next update has to find them
    // there.
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // Thirty seconds are far beyond the limit for an answer. The connection holds only because
    // what has already arrived is read before the silence is judged.
    Pass(30);
    client.update();
    EXPECT_TRUE(client.isConnected());
    EXPECT_EQ(events.back(), "1");
}

TEST_F(Connections, CountTheTimeOfAHeartbeatFromWhenItLeft) {
    Connect(peer);
    // If the limit were counted from the connecting, eleven seconds would already end it.
    Pass(11);  // the first frame of a large scene: the heartbeat could not leave before
    EXPECT_TRUE(client.isConnected());
    Pass(9.9f);
    EXPECT_TRUE(client.isConnected());
    Pass(0.2f);
    EXPECT_FALSE(client.isConnected());
}

TEST_F(Connections, EndWhenNothingLeaves) {
    Connect(peer);
    const std::string much(300'000, 'x');
    // Compression would shrink the repeated letter to almost nothing, and the queue would never
    // fill.
    client.mCompress = false;
    for (int i = 0; i < 3; ++i) client.sendMessage({.Type = 1, .Data = much});
    EXPECT_TRUE(client.isConnected());
    // Three messages of 300,000 bytes are borne, the fourth is too much. The connection ends
    // inside sendMessage, without an update.
    client.sendMessage({.Type = 1, .Data = much});
    EXPECT_THAT(events, ElementsAre("connected", "disconnected"));
}

}  // namespace
