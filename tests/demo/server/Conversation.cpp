/*
 * Lets the real client talk to a demo server over a local connection. SetUp registers the net
 * types, fills the protocol from the demo's tables and connects; only then can a test send. Ask
 * encodes a script table, sends it and steps the loop until the scripts have heard the expected
 * number of messages. The tests then compare the short record of those messages and read fields of
 * the last one through script expressions.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "client/net/CheckVersion.h"
#include "client/net/NetManager.h"
#include "client/net/Registration.h"
#include "demo/server/GameServer.h"
#include "engine/base/Files.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"
#include "tests/client/net/Scripts.h"

using namespace client;
using testing::ElementsAre;

namespace {

// The result has at least one part: an empty text gives one empty part, and a mark at the end
// gives an empty last one. Callers may therefore read the first part without a check.
std::vector<std::string> Split(const std::string& text, char mark) {
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == mark)
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

/// The rows of a table of the demo.
std::vector<std::vector<std::string>> ReadTable(const std::string& name) {
    std::vector<std::vector<std::string>> rows;
    const auto text = engine::ReadFile("demo/content/Assets/Res/Table/" + name + ".txt").value();
    // Only lines that begin with a digit are rows, which leaves out headings and empty lines.
    for (const std::string& line : Split(text, '\n'))
        if (!line.empty() && std::isdigit(line[0])) rows.push_back(Split(line, '\t'));
    return rows;
}

// Turns the Protocol and ScCall tables into rows and hands them over before Init. A row that is
// too short throws at one of the at calls, and a number column that is empty throws in stoi, so a
// broken table stops the test early.
void ReadSchema() {
    std::vector<ProtocolRow> messages;
    std::vector<ScCallRecord> calls;
    for (const auto& row : ReadTable("Protocol")) {
        std::vector<int> numbers;
        for (const std::string& number : Split(row.at(2), '|')) numbers.push_back(std::stoi(number));
        messages.push_back({std::stoi(row[0]), row[1], numbers, Split(row.at(3), '|'), Split(row.at(4), '|')});
    }
    for (const auto& row : ReadTable("ScCall")) calls.push_back({std::stoi(row.at(0)), row.at(1)});
    TarvoProtocol::Instance().SetRows(std::move(messages), {}, std::move(calls));
    TarvoProtocol::Instance().Init();
}

// These ids come back as the first field of what the scripts record, as in 1001/9/0.
constexpr std::uint32_t ServerList = 1001;
constexpr std::uint32_t Login = 1002;
constexpr std::uint32_t Echo = 1003;
constexpr std::uint32_t Command = 1004;

/// The client and its scripts talk to a server that shares no code with them.
class Conversation : public testing::Test {
protected:
    void SetUp() override {
        RegisterNet(engine::Types::All());
        manager = engine::NewNode("net")->Add<NetManager>();
        ReadSchema();
        bool connected = false;
        NetClient::Connect("127.0.0.1", server.Port(), [&] { connected = true; }, {}, {});
        ASSERT_TRUE(Step([&] { return connected; }));
        // The callback writes to a local variable of SetUp, so it is taken away before that
        // variable ends.
        NetManager::client->onConnectedAction = {};
    }
    // Steps the loop until the condition holds and gives up after 5000 rounds, which last at least
    // 5 seconds because of the sleep. Each step passes no game time; the sleep leaves the other
    // side real time to answer.
    bool Step(const std::function<bool()>& done) {
        for (int i = 0; i < 5000; ++i) {
            loop.Step(0);
            if (done()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    /// Sends a table and waits until the scripts have heard of so many messages.
    std::string Ask(std::uint32_t function, const std::string& className, const std::string& table, int answers = 1) {
        manager->SendMessage({.Type = ServiceBase::CS,
                              .ServiceType = ServiceBase::Logic,
                              .FuncId = function,
                              .PacketId = 9,
                              .Data = scripts.Encode(className, table)});
        // The count must match exactly, so an extra message makes the wait fail as a missing one
        // does. Each call counts from zero again, because Heard hands out the record of the last
        // exchange.
        EXPECT_TRUE(Step([&] { return scripts.Get("#heard") == std::to_string(answers); }));
        return scripts.Heard();
    }

    engine::Loop loop;
    // Port 0 lets the system choose a free port, which is why the tests ask for Port().
    demo::GameServer server{0, {.small = 12, .isProgramOld = true}};
    engine::Ref<NetManager> manager;
    // Each message is kept as function, packet and error, and the newest stays in last for the
    // expressions of the tests.
    Scripts scripts{R"(
        function newRecvMessage(message, funcId, kind, packet, error)
            heard[#heard + 1] = table.concat({funcId, packet, error}, '/')
            last = message
        end)"};
};

TEST_F(Conversation, TellsTheVersion) {
    const auto request = DirectoryServiceInterfaceExtension::CheckVersion(manager, "zh", "Android", "demo", "1.0", "");
    const auto handle = request->SendAndWaitUntilDone();
    // The request runs inside the loop, so the handle must be finished before state and response
    // are read.
    ASSERT_TRUE(Step([&] { return !handle.IsRunning(); }));
    ASSERT_EQ(request->State(), MessageState::Reply);
    EXPECT_EQ(request->Response()->smallVersion, 12);
    EXPECT_EQ(request->Response()->hasNewVersion, 1);
    EXPECT_THAT(request->Response()->resourceUrls, ElementsAre("demo"));
    EXPECT_EQ(request->Response()->gateAddress, "127.0.0.1:" + std::to_string(server.Port()));
}

TEST_F(Conversation, ListsTheServers) {
    EXPECT_EQ(Ask(ServerList, "ServerListRequest", "{Account = 'mira'}"), "1001/9/0");
    // The pieces are 3 servers, the name of the second, a 1 for the third being new, and 1 item of
    // the first player entry.
    EXPECT_EQ(scripts.Get("#last.Data .. last.Data[2].Name .. last.Data[3].IsNew .. #last.PlayerData[1].Items"),
              "3Lighthouse11");
}

TEST_F(Conversation, IsSecretAfterTheLogin) {
    // Before the login an echo is refused with error 3, while a login without an account gets
    // error 2.
    EXPECT_EQ(Ask(Echo, "EchoData", "{Text = 'too early'}"), "1003/9/3");
    EXPECT_EQ(Ask(Login, "LoginRequest", "{Account = ''}"), "1002/9/2");
    // A key comes first, the reply after it, and then the profile, which is compressed.
    EXPECT_EQ(Ask(Login, "LoginRequest", "{Account = 'mira', Token = 't', ServerId = 1}", 2), "1002/9/0, 1100/0/0");
    EXPECT_EQ(scripts.Get("table.concat({last.Name, last.Gold, last.Speed, tostring(last.IsNew), #last.Items,"
                          "last.Items[40].Count, last.Attributes[3], last.Titles[2]}, ' ') .. ' ' ..\n"
                          "table.concat(last.Picture, ',')"),
              "mira 12800 1.5 true 40 40 -5 Cook 8,1,-1");

    // The text is long, the numbers are out of order and the names have a single key 5, so size,
    // order and sparse keys must all survive the way there and back. Path was not sent and comes
    // back empty, hence the 0 at the end.
    EXPECT_EQ(Ask(Echo, "EchoData", "{Text = ('e'):rep(100000), Numbers = {3, 1, 2}, Names = {[5] = 'five'}}"),
              "1003/9/0");
    EXPECT_EQ(scripts.Get("#last.Text .. table.concat(last.Numbers) .. last.Names[5] .. #last.Path"), "100000312five0");
}

TEST_F(Conversation, GivesTestersWhatTheyAskFor) {
    EXPECT_EQ(Ask(Command, "GmRequest", "{Text = '!!gold,100'}"), "1004/9/3");
    Ask(Login, "LoginRequest", "{Account = 'mira', Token = 't', ServerId = 1}", 2);
    EXPECT_EQ(Ask(Command, "GmRequest", "{Text = '!!gold,-100'}"), "1004/9/0");
    // This is -100 followed by 0 items, not minus one thousand.
    EXPECT_EQ(scripts.Get("last.Gold .. #last.Items"), "-1000");
    EXPECT_EQ(Ask(Command, "GmRequest", "{Text = '!!item,7,2'}"), "1004/9/0");
    // Gold 0, item 7, count 2: the answer tells what this command changed, not what the player
    // owns.
    EXPECT_EQ(scripts.Get("last.Gold .. last.Items[1].ItemId .. last.Items[1].Count"), "072");
    // A missing amount, an amount in words, an unknown command and an empty text all get error 4.
    for (const char* wrong : {"!!gold", "!!gold,much", "!!ship,1", ""})
        EXPECT_EQ(Ask(Command, "GmRequest", "{Text = '" + std::string(wrong) + "'}"), "1004/9/4") << wrong;
}

}  // namespace
