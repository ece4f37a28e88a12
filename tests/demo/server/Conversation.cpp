#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "client/net/CheckVersion.h"
#include "client/net/NetManager.h"
#include "client/net/NetTypes.h"
#include "client/net/contracts/Contract.h"
#include "demo/server/GameServer.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace client;
using testing::ElementsAre;

namespace {

constexpr std::uint32_t ServerList = 1001;
constexpr std::uint32_t Login = 1002;
constexpr std::uint32_t Echo = 1003;
constexpr std::uint32_t Profile = 1100;

/// The client talks to a server that shares no code with it.
class Conversation : public testing::Test {
protected:
    void SetUp() override {
        RegisterNetTypes(engine::Types::All());
        manager = engine::NewNode("net")->Add<NetManager>();
        NetManager::Links = {.newRecvMessage = [this](const MessageFrame& frame) { received.push_back(frame); }};
        bool connected = false;
        NetClient::Connect("127.0.0.1", server.Port(), [&] { connected = true; }, {}, {});
        ASSERT_TRUE(Step([&] { return connected; }));
        NetManager::client->onConnectedAction = {};
    }
    void TearDown() override { NetManager::Links = {}; }

    bool Step(const std::function<bool()>& done) {
        for (int i = 0; i < 5000; ++i) {
            loop.Step(0);
            if (done()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    /// Sends a request and waits for so many messages.
    void Ask(std::uint32_t function, const std::string& payload, std::size_t answers = 1) {
        received.clear();
        manager->SendMessage({.Type = ServiceBase::CS,
                              .ServiceType = ServiceBase::Logic,
                              .FuncId = function,
                              .PacketId = 9,
                              .Data = payload});
        ASSERT_TRUE(Step([&] { return received.size() >= answers; }));
    }

    engine::Loop loop;
    demo::GameServer server{0, {.small = 12, .isProgramOld = true}};
    engine::Ref<NetManager> manager;
    std::vector<MessageFrame> received;
};

TEST_F(Conversation, TellsTheVersion) {
    const auto request = DirectoryServiceInterfaceExtension::CheckVersion(manager, "zh", "Android", "demo", "1.0", "");
    const auto handle = request->SendAndWaitUntilDone();
    ASSERT_TRUE(Step([&] { return !handle.IsRunning(); }));
    ASSERT_EQ(request->State(), MessageState::Reply);
    EXPECT_EQ(request->Response()->smallVersion, 12);
    EXPECT_EQ(request->Response()->hasNewVersion, 1);
    EXPECT_THAT(request->Response()->resourceUrls, ElementsAre("demo"));
    EXPECT_EQ(request->Response()->gateAddress, "127.0.0.1:" + std::to_string(server.Port()));
}

TEST_F(Conversation, ListsTheServers) {
    Ask(ServerList, "");
    const Contract list = Contract::Decode("ServerListData", received[0].Data);
    ASSERT_EQ(list.Count("Data"), 3u);
    EXPECT_EQ(list.Message("Data", 1)->Text("Name"), "Lighthouse");
    EXPECT_EQ(list.Message("PlayerData")->Number("key"), 1);
    EXPECT_EQ(list.Message("PlayerData")->Message("value")->Number("Items"), 9007199254740993);
}

TEST_F(Conversation, IsSecretAfterTheLogin) {
    Ask(Echo, "too early");
    EXPECT_EQ(received[0].Error, 3u);
    // The reply, a frame with the key before it, and the profile, which comes compressed.
    Ask(Login, "\x0A\x04Mira", 2);
    EXPECT_EQ(received[0].FuncId, Login);
    EXPECT_EQ(received[1].FuncId, Profile);
    EXPECT_GT(received[1].Data.size(), 250u);
    for (const std::size_t size : {std::size_t{1}, std::size_t{16}, std::size_t{100'000}}) {
        const std::string text(size, 'e');
        Ask(Echo, text);
        EXPECT_EQ(received[0].Data, text);
        EXPECT_EQ(received[0].PacketId, 9u);
    }
}

}  // namespace
