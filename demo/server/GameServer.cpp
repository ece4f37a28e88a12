/*
 * Plays the game's servers for one client per connection, with made-up data. Serve reads a frame,
 * hands it to the connection's Session, and writes the answer in pieces before it reads the next.
 * The Session keeps the codec and whether the client has logged in; it picks the answer by
 * function number and may return several frames joined, or none. Sessions share nothing but the
 * versions, which stay constant, so no lock is needed.
 */
#include "demo/server/GameServer.h"

#include <chrono>

#include "demo/server/Wire.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"

namespace demo {
namespace {

// Frame types.
constexpr std::uint8_t Reply = 2;
constexpr std::uint8_t Ping = 7;

/// Numbers of functions. Those that scripts call stand in the tables "Protocol" and "ScCall".
enum Function : std::uint32_t {
    ServerList = 1001,
    Login = 1002,
    Echo = 1003,
    GmCommand = 1004,
    // Sent unasked after a login; a client that asks for it gets UnknownFunction.
    Profile = 1100,
    ClientError = 1999,
    SendChat = 5020,
    CheckVersion = 8000,
    ChatBroadcast = 18510
};

// Error codes.
constexpr std::uint16_t UnknownFunction = 1;
constexpr std::uint16_t NoAccount = 2;  // or no token
constexpr std::uint16_t NotLoggedIn = 3;
constexpr std::uint16_t UnknownCommand = 4;

// This is 2^53 + 1, which a double would round down by one, so it has to stay a 64-bit integer all
// the way.
constexpr std::uint64_t CharacterId = 9007199254740993;

MessageWriter VersionReply(const Versions& versions, int port) {
    MessageWriter info;
    info.Number(1, static_cast<std::uint64_t>(versions.small)).Text(3, versions.resourcePath);
    // Fields 4 and 5 are missing altogether while the program is up to date.
    if (versions.isProgramOld) info.Number(4, 1).Text(5, "http://127.0.0.1/");
    info.Text(6, "127.0.0.1:" + std::to_string(port));
    return MessageWriter().Message(1, info);
}

MessageWriter ServerListReply() {
    MessageWriter list;
    int id = 0;
    for (const char* name : {"Harbour", "Lighthouse", "Old Town"}) {
        ++id;
        MessageWriter server;
        // Field 4 is 1 for the third server and 0 for the others.
        server.Number(1, static_cast<std::uint64_t>(id)).Number(2, 1).Text(3, name).Number(4, id == 3);
        list.Message(1, server);
    }
    // The characters that the account has on server 1.
    const MessageWriter characters = MessageWriter().Number(1, CharacterId);
    // The 1 is the id of "Harbour" in the list above; the two have to agree.
    return list.Message(2, MessageWriter().Number(1, 1).Message(2, characters));
}

/// Long enough to be compressed, with a field of every kind.
MessageWriter ProfilePush(const std::string& account) {
    MessageWriter profile;
    profile.Number(1, CharacterId).Text(2, account).Number(3, 12800).Real(4, 1.5f).Number(5, 1);
    for (std::uint64_t item = 1; item <= 40; ++item)
        profile.Message(6, MessageWriter().Number(1, 100 + item).Number(2, item));
    // Energy, the most there can be of it, and luck.
    std::uint64_t attribute = 0;
    // The cast keeps the bits: -5 travels as 18446744073709551611, and the reader gets -5 back by
    // taking it as a signed 64-bit number.
    for (const std::int64_t value : {65, 100, -5})
        profile.Message(7, MessageWriter().Number(1, ++attribute).Number(2, static_cast<std::uint64_t>(value)));
    for (const char* title : {"Sailor", "Cook"}) profile.Text(8, title);
    constexpr char picture[] = {0, 0, 0, 1, -1, -1, -1, -1};
    // The size is given because a view made from the pointer alone would end at the first zero
    // byte.
    return profile.Text(9, std::string_view(picture, sizeof picture));
}

/// "!!gold,100" and "!!item,7,2" bring what they name. Nothing for any other command.
std::optional<MessageWriter> GmGift(const std::string& command) {
    const std::vector<std::string> words = engine::Split(command, ',');
    std::vector<std::uint64_t> numbers;
    // Word 0 is the command itself. One word that is no number spoils the whole command:
    // "!!gold,x" brings nothing.
    for (std::size_t i = 1; i < words.size(); ++i) {
        const auto number = engine::ParseInt32(words[i]);
        if (!number) return std::nullopt;
        numbers.push_back(static_cast<std::uint64_t>(std::int64_t{*number}));
    }
    MessageWriter gift;
    gift.Text(1, command);
    // The count of numbers has to fit as well. "!!item,7,2" gives the numbers 7 and 2, which go
    // into field 3; "!!item,7" gives one and is refused.
    if (words[0] == "!!gold" && numbers.size() == 1)
        gift.Number(2, numbers[0]);
    else if (words[0] == "!!item" && numbers.size() == 2)
        gift.Message(3, MessageWriter().Number(1, numbers[0]).Number(2, numbers[1]));
    else
        return std::nullopt;
    return gift;
}

/// Networks deliver as they like; the client must not mind.
bool WriteInPieces(Connection& connection, std::string_view bytes) {
    // Both sizes are fixed before the first write: 10 bytes go out as 2, 5 and 3. The first piece
    // is shorter than the four bytes with which Serve begins a frame.
    for (const std::size_t piece : {std::size_t{2}, bytes.size() / 2}) {
        if (!connection.Write(bytes.substr(0, piece))) return false;
        // With a single byte the piece is longer than what is left, and removing more than that
        // would be undefined.
        bytes.remove_prefix(std::min(piece, bytes.size()));
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return connection.Write(bytes);
}

/// The state of one client.
class Session {
public:
    Session(const Versions& versions, int port) : mVersions(versions), mPort(port) {}

    Frame Read(std::string body, bool compressed) { return mCodec.Read(std::move(body), compressed); }

    /// The bytes to send back.
    std::string Answer(const Frame& asked) {
        // Function and packet number are copied from the question, which ties the answer to it.
        Frame reply{.type = Reply, .function = asked.function, .packet = asked.packet};
        // Tested before the function number, which does not matter in a ping.
        if (asked.type == Ping) return mCodec.Write({.type = Ping, .client = asked.client});
        switch (asked.function) {
            case CheckVersion:
                reply.payload = VersionReply(mVersions, mPort).bytes;
                break;
            case ServerList:
                reply.payload = ServerListReply().bytes;
                break;
            case Login:
                return LogIn(asked, reply);
            case Echo:
                if (mIsLoggedIn)
                    reply.payload = asked.payload;
                else
                    reply.error = NotLoggedIn;
                break;
            case GmCommand:
                RunCommand(asked, reply);
                break;
            case SendChat:
                return Spread(asked, reply);
            case ClientError:
                engine::LogWarning("client: " + MessageFields(asked.payload).Text(2));
                // An empty answer writes nothing, and the connection goes on.
                return {};
            default:
                reply.error = UnknownFunction;
        }
        return mCodec.Write(reply);
    }

private:
    std::string LogIn(const Frame& asked, Frame& reply) {
        const MessageFields fields(asked.payload);
        const std::string account = fields.Text(1);
        // Only emptiness is tested; neither value is looked up, so whatever account is named gets
        // the same character.
        if (account.empty() || fields.Text(2).empty()) {
            reply.error = NoAccount;
            return mCodec.Write(reply);
        }
        mIsLoggedIn = true;
        reply.payload = MessageWriter().Number(1, CharacterId).Text(2, account).Number(3, 12).bytes;
        // A statement of its own, because the operands of + may be evaluated in any order, and the
        // key has to be made before the frames that follow it.
        const std::string key = mCodec.WriteNewKey();
        return key + mCodec.Write(reply) +
               mCodec.Write({.type = Reply, .function = Profile, .payload = ProfilePush(account).bytes});
    }

    /// Here everybody who has logged in is a game master.
    void RunCommand(const Frame& asked, Frame& reply) const {
        const auto gift = GmGift(MessageFields(asked.payload).Text(1));
        // A missing login outweighs an unknown command. An error of 0 therefore means that there
        // is a gift, and the next line may read it.
        reply.error = !mIsLoggedIn ? NotLoggedIn : !gift ? UnknownCommand : std::uint16_t{0};
        if (!reply.error) reply.payload = gift->bytes;
    }

    /// Tells where it was said; everybody in the city hears it, the one who said it too.
    std::string Spread(const Frame& asked, Frame& reply) {
        const MessageFields fields(asked.payload);
        reply.payload = fields.Text(1);
        const std::string broadcast = MessageWriter().Text(1, fields.Text(2)).bytes;
        // Both frames go back on the connection that spoke; other sessions are not reached from
        // here.
        return mCodec.Write(reply) + mCodec.Write({.type = Reply, .function = ChatBroadcast, .payload = broadcast});
    }

    // Belongs to the GameServer, whose listener ends all sessions before the versions go.
    const Versions& mVersions;
    int mPort;
    FrameCodec mCodec;
    bool mIsLoggedIn = false;
};

}  // namespace

// The listener comes last: clients may arrive while it is being built, and they read the versions.
GameServer::GameServer(int port, Versions versions)
    : mVersions(std::move(versions)), mListener(port, [this](Connection& connection) { Serve(connection); }) {}

void GameServer::Serve(Connection& connection) const {
    Session session(mVersions, mListener.Port());
    std::string bytes;
    while (connection.Read(bytes, 4)) {
        bool compressed = false;
        // The size is worked out from the four bytes before Read clears them and fills the same
        // string with the body.
        if (!connection.Read(bytes, FrameCodec::BodySize(bytes, compressed))) return;
        if (!WriteInPieces(connection, session.Answer(session.Read(bytes, compressed)))) return;
    }
}

}  // namespace demo
