/*
 * Builds valid messages, damages them at random and feeds them to the code that reads from the
 * network. Three tests aim at three layers: streams of frames with the voice clips in them,
 * contracts, and messages handed to scripts. BadBytes is an accepted answer to damage, so the
 * tests look for crashes, other exceptions, results larger than the input can explain and
 * encodings that are not stable. The random numbers start from a fixed seed, so a failure can be
 * repeated.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "client/net/BodyWrapper.h"
#include "client/net/Cipher.h"
#include "client/net/FrameCutter.h"
#include "client/net/NetClient.h"
#include "client/net/VoiceClips.h"
#include "client/net/contracts/Contract.h"
#include "engine/run/Loop.h"
#include "tests/client/net/Scripts.h"

using namespace client;

namespace {

/// Feeds what a hostile server might send. FUZZ_ROUNDS asks for a longer run, FUZZ_SEED for another one.
class Fuzz : public testing::Test {
protected:
    void SetUp() override { engine::SetLogToConsole(false); }
    void TearDown() override {
        engine::SetLogToConsole(true);
        // A round may leave its key set, and the key is shared with the other tests.
        CBCKeyChain::Clear();
    }

    // A text that is not a number counts as 0, and with 0 rounds the loops do not run at all.
    static long Setting(const char* name, long usual) {
        const char* text = std::getenv(name);
        return text ? std::atol(text) : usual;
    }
    // The result is below the limit, and 0 for a limit of 0, where the remainder would be a
    // division by zero.
    std::size_t Below(std::size_t limit) { return limit ? random() % limit : 0; }

    /// Flips, cuts, repeats, and puts in the numbers at which lengths go wrong.
    std::string Damage(std::string bytes) {
        // Does zero to three changes, so about a quarter of the inputs stay whole and reach the
        // deeper code. It stops once the bytes are gone, since there is no place left to change.
        for (std::size_t times = Below(4); times > 0 && !bytes.empty(); --times) {
            const std::size_t place = Below(bytes.size());
            // All bits set, zero, the largest positive 32-bit number, -1 as a number of ten bytes,
            // and 0x00100001, one more than a payload may have. Texts with zeros inside need their
            // length given, or they would end at the first one.
            static const std::string edges[] = {"\xFF\xFF\xFF\xFF", std::string(4, '\0'), "\x7F\xFF\xFF\xFF",
                                                "\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01",
                                                std::string("\0\x10\0\1", 4)};
            switch (Below(6)) {
                case 0:
                    // The shift binds more tightly than the ^, so exactly one bit is flipped.
                    bytes[place] = static_cast<char>(bytes[place] ^ 1 << Below(8));
                    break;
                case 1:
                    bytes[place] = static_cast<char>(random());
                    break;
                case 2:
                    bytes.resize(place);
                    break;
                case 3:
                    bytes.insert(place, bytes.substr(Below(bytes.size()), Below(64)));
                    break;
                case 4:
                    bytes.erase(place, Below(16));
                    break;
                default:
                    // Takes out up to four bytes but may put in ten, which also shifts everything
                    // behind them.
                    bytes.replace(place, 4, edges[Below(std::size(edges))]);
            }
        }
        return bytes;
    }

    std::string Payload() {
        Contract chat("__RPC_Friend_NotifyFriendRecentChat_ARG_uint64_id_ChatMessageContent_content__");
        // The reference leads into the outer message, so what is set here is part of it when it is
        // encoded at the end.
        Contract& content = chat.SetMessage("Content");
        content.SetText("Content", std::string(Below(300), 'c'));
        content.SetNumber("characterId", static_cast<std::int64_t>(random()));
        content.SetMessage("Item").SetNumber("Id", -1);
        // The clip is damaged by itself while the message around it stays whole. Otherwise most
        // damage would be caught on the outside and never reach the clip.
        content.SetText("SoundData", Damage(Wrap(std::string(Below(2000), 's'))));
        return chat.Encode();
    }

    std::mt19937_64 random{static_cast<std::uint64_t>(Setting("FUZZ_SEED", 7))};
    const long rounds = Setting("FUZZ_ROUNDS", 3000);
};

TEST_F(Fuzz, StreamsOfFrames) {
    constexpr std::uint32_t functions[] = {0, 3, 1003, 5024, 8000, 13008, 18510, 19253, 31009};
    for (long round = 0; round < rounds; ++round) {
        std::string stream;
        // The key stays from round to round until it is cleared below. Some streams are therefore
        // written with a key and read without it.
        if (Below(4) == 0) CBCKeyChain::setKeyChain(std::string(16, 'k'), std::string(16, 'v'));
        // One to four frames share a stream. Shifting a random number by a random amount gives
        // client ids of each width, not just the widest.
        for (std::size_t frames = 1 + Below(4); frames > 0; --frames)
            WriteFrame(stream,
                       {.Type = static_cast<std::uint8_t>(Below(15)),
                        .FuncId = functions[Below(std::size(functions))],
                        .ClientId = random() >> Below(64),
                        .Routing = {1, random()},
                        .Data = Damage(Payload())},
                       Below(2));
        if (Below(4) == 0) CBCKeyChain::Clear();
        stream = Damage(std::move(stream));

        FrameCutter cutter;
        // Damage that the cutter or ReadFrame refuses ends the whole stream, while a bad voice
        // clip is caught further in and costs only its own frame.
        try {
            for (std::size_t at = 0, piece; at < stream.size(); at += piece) {
                // At least one byte is taken each time, so the loop moves on; substr cuts off a
                // piece that reaches past the end.
                piece = 1 + Below(stream.size());
                cutter.End() += stream.substr(at, piece);
                while (const auto body = cutter.Next()) {
                    // Unwrapping can make a body larger, but compressed data of this kind yields
                    // at most about 255 bytes for each of its own. The check below builds on that,
                    // with a little room for short bodies.
                    const auto frame = ReadFrame(*body);
                    if (!frame) continue;
                    // Nothing comes out that the bytes could not hold.
                    ASSERT_LE(frame->Data.size(), 255 * body->bytes.size() + 64);
                    try {
                        StoreVoiceClip(frame->FuncId, frame->Data, {});
                    } catch (const BadBytes&) {
                    }
                }
            }
        } catch (const BadBytes&) {
        }
    }
}

TEST_F(Fuzz, Contracts) {
    constexpr const char* classes[] = {"ChatMessageContent", "SceneAsyncData", "RechargeActivityData", "BagsChangeData",
                                       "PlayerInfoMsg",      "FubenResult",    "VersionInfo",          "Dict_int_int"};
    for (long round = 0; round < rounds; ++round) {
        const char* className = classes[Below(std::size(classes))];
        std::string bytes = Below(2) ? Payload() : std::string();
        // With the top bit clear each byte is a complete tag or number, so more of the noise can
        // be read as fields.
        for (std::size_t count = Below(40); count > 0; --count) bytes += static_cast<char>(random() & 0x7F);
        try {
            // The first encoding may differ from the input, as fields are put in order and
            // repeated ones merged. From then on nothing may change.
            const std::string once = Contract::Decode(className, Damage(bytes)).Encode();
            ASSERT_EQ(Contract::Decode(className, once).Encode(), once) << className;
        } catch (const BadBytes&) {
        }
    }
}

TEST_F(Fuzz, ScriptMessages) {
    engine::Loop loop;
    Scripts scripts("function newRecvMessage(message) last = message end");
    engine::SetLogToConsole(false);
    // One type that contains itself directly, in a list and in a map, next to lists of arrays, raw
    // bytes, a real number and flags. The last entry ties message 3 to it, the FuncId used below.
    TarvoProtocol::Instance().SetRows(
        {{1,
          "Tree",
          {1, 2, 3, 4, 5, 6, 7, 8},
          {"Name", "Inner", "Trees", "Map", "Cells", "Raw", "Real", "Flags"},
          {"string", "Tree", "List:Tree", "Dic:int32:Tree", "List:Array.int32", "bytes", "float", "Dic:string:bool"}}},
        {}, {{3, "Tree"}});
    TarvoProtocol::Instance().Init();
    const std::string seeds[] = {
        scripts.Encode("Tree", "{Name = 'a', Inner = {Name = 'b', Trees = {{}, {Name = 'c'}}}, Map = {{Name = 'd'}}}"),
        scripts.Encode("Tree", "{Cells = {{1, 2}, {3}}, Raw = {5, 16909060, 0}, Real = 1.5, Flags = {[1] = true}}")};
    // Wraps the bytes as field 2, Inner, again and again: 12 is 2 * 8 + 2. The length has a single
    // byte here, so it stops at 127, and each level adds two bytes.
    const auto nest = [](std::string inner, std::size_t depth) {
        for (; depth > 0 && inner.size() < 127; --depth) inner = "\x12" + (static_cast<char>(inner.size()) + inner);
        return inner;
    };
    for (long round = 0; round < rounds; ++round)
        NetClient::GiveToScripts({.Type = 2, .FuncId = 3, .Data = Damage(nest(seeds[Below(2)], Below(60)))});
    // Shows that messages did get through to the script, as the rounds would prove nothing if each
    // one had been refused.
    EXPECT_EQ(scripts.Get("type(last)"), "table");
}

}  // namespace
