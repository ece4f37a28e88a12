/*
 * Checks the path of a message from its fields to the bytes on the wire and back. A frame is
 * turned into a body, its payload enciphered if a key is set; the body may be wrapped, which
 * compresses it, and gets a length in front. On the way back a FrameCutter finds the bodies in a
 * stream that arrives in pieces, and ReadFrame unwraps and reads them. Fixed bytes pin the format
 * down, and oversized or damaged input shows the limits of memory and trust.
 */
#include <gmock/gmock.h>

#include "client/net/BodyWrapper.h"
#include "client/net/Cipher.h"
#include "client/net/FrameCutter.h"
#include "tests/client/net/Hex.h"

using namespace client;

namespace {

class Frames : public testing::Test {
protected:
    // The key is shared by the whole program. A key left over from another test would encipher
    // payloads here and change each expected byte.
    void SetUp() override { CBCKeyChain::Clear(); }
    void TearDown() override { CBCKeyChain::Clear(); }

    // Gives the body alone, without the length that WriteFrame puts in front.
    static std::string Body(const MessageFrame& frame) {
        std::string bytes;
        frame.Serialize(ByteWriter(bytes));
        return bytes;
    }
    static MessageFrame Read(std::string_view bytes) {
        ByteReader reader(bytes);
        return MessageFrame::Deserialize(reader);
    }
    static void SetKey() {
        CBCKeyChain::setKeyChain(FromHex("000102030405060708090A0B0C0D0E0F"),
                                 FromHex("0F0E0D0C0B0A09080706050403020100"));
    }
};

TEST_F(Frames, HaveTheirBytes) {
    struct Case {
        MessageFrame frame;
        const char* body;
    };
    // The first byte tells which fields follow: 01 service, 02 function, 04 packet, 08 error, 10
    // client, 20 character, 40 routing, 80 payload. An id begins with a tag for its width, where 1
    // to 4 mean one, two, four and eight bytes. 65535 and 4294967295 already take the next wider
    // form.
    const Case cases[] = {
        {{.Type = 7}, "00 00 07"},
        {{.Type = 1, .ServiceType = 8, .FuncId = 8000, .PacketId = 1, .Data = FromHex("0A 02 7A 68")},
         "87 00 01 08 00 00 1F 40 00 00 00 01 00 00 00 04 0A 02 7A 68"},
        {{.ServiceType = 300, .Error = 70000}, "09 00 00 2C 11 70"},
        {{.ClientId = 255, .CharacterId = 256, .Routing = {65534, 65535, 4294967294, 4294967295}},
         "70 00 00 01 FF 02 01 00 00 04 02 FF FE 03 00 00 FF FF 03 FF FF FF FE 04 00 00 00 00 FF FF FF FF"},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(ToHex(Body(one.frame)), one.body);
        EXPECT_EQ(ToHex(Body(Read(FromHex(one.body)))), one.body);
    }
    // The service has one byte and the error two, so larger values lose their upper part: 300 is
    // read back as 300 - 256 = 44.
    EXPECT_EQ(Read(FromHex("09 00 00 2C 11 70")).ServiceType, 44);
}

TEST_F(Frames, EveryTruncatedBodyIsRefused) {
    // Fills in each optional part, so that the cuts below fall into and between all of them.
    const std::string whole = Body({.Type = 1,
                                    .ServiceType = 2,
                                    .FuncId = 3,
                                    .PacketId = 4,
                                    .Error = 5,
                                    .ClientId = 6,
                                    .CharacterId = 1ull << 40,
                                    .Routing = {8, 70000},
                                    .Data = "payload"});
    for (std::size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(Read(whole.substr(0, length)), BadBytes) << length;
}

TEST_F(Frames, APayloadThatIsTooLongIsMissingNotEmpty) {
    // The limit of 0x100000 bytes is itself allowed. One byte more and the payload is dropped, but
    // the fields before it stay readable and IsDamaged tells it from an empty payload.
    std::string longest = FromHex("80 00 01 00 10 00 00") + std::string(0x100000, 'x');
    EXPECT_EQ(Read(longest).Data.size(), 0x100000u);
    const MessageFrame over = Read(FromHex("82 00 01 00 00 00 09 00 10 00 01") + std::string(0x100001, 'x'));
    EXPECT_EQ(over.FuncId, 9u);
    EXPECT_EQ(over.Data, "");
    EXPECT_TRUE(over.IsDamaged);
}

TEST_F(Frames, PayloadsAreEncipheredOneByOne) {
    SetKey();
    const std::string enciphered = "18 15 47 CE 6A 54 38 CB 22 24 18 56 B3 5C C4 89";
    // The same text gives the same bytes twice, so no state is carried from one payload to the
    // next and each can be read alone.
    for (int again = 0; again < 2; ++again) EXPECT_EQ(ToHex(CBC::Encryption("hello")), enciphered);
    EXPECT_EQ(CBC::Encryption(std::string(15, 'a')).size(), 16u);
    // Padding adds at least one byte, so a text that fills its block exactly grows by a whole
    // further block.
    EXPECT_EQ(CBC::Encryption(std::string(16, 'a')).size(), 32u);

    const std::string body = Body({.Type = 1, .Data = "hello"});
    // The 02 in the second byte marks the payload as enciphered, and the length 10 counts the 16
    // enciphered bytes, not the five of "hello". A frame without a payload does not get the mark,
    // as the check of Type 7 shows.
    EXPECT_EQ(ToHex(body), "80 02 01 00 00 00 10 " + enciphered);
    EXPECT_EQ(Read(body).Data, "hello");
    EXPECT_EQ(ToHex(Body({.Type = 7})), "00 00 07");
    EXPECT_THROW(CBC::Deciphering(std::string(16, 'a')), BadBytes);

    CBCKeyChain::Clear();
    // Without the key the frame is still returned, marked as damaged and with the payload as it
    // arrived.
    const MessageFrame unreadable = Read(body);
    EXPECT_TRUE(unreadable.IsDamaged);
    EXPECT_EQ(ToHex(unreadable.Data), enciphered);
}

TEST_F(Frames, AKeyServesTheFrameThatBringsIt) {
    // A different key is in force at first. The 03 says that the frame is enciphered and also
    // brings a key, which must be taken over before the payload of the same frame is read.
    CBCKeyChain::setKeyChain(std::string(16, 'x'), std::string(16, 'y'));
    const MessageFrame frame =
        Read(FromHex("80 03 02"
                     "000102030405060708090A0B0C0D0E0F 0F0E0D0C0B0A09080706050403020100"
                     "00 00 00 10 18 15 47 CE 6A 54 38 CB 22 24 18 56 B3 5C C4 89"));
    EXPECT_EQ(frame.Data, "hello");
}

TEST(Wrapper, KeepsWhatDoesNotShrink) {
    EXPECT_EQ(ToHex(Wrap("")), "00 00 00 00");
    EXPECT_EQ(Unwrap(Wrap(""), 10'000), "");
    // The header is the size of the content, lowest byte first. A block as long as that size is
    // taken to be the content itself, without compression.
    EXPECT_EQ(ToHex(Wrap("abc")), "03 00 00 00 61 62 63");
    const std::string even(5000, 'a');
    EXPECT_LT(Wrap(even).size(), 100u);
    EXPECT_EQ(Unwrap(Wrap(even), 10'000), even);
}

TEST(Wrapper, RefusesDamageBeforeTakingMemory) {
    const char* const damaged[] = {
        "00 00 00",                    // no header
        "FF FF FF FF 11 22 33",        // 4 GiB out of 3 bytes
        "00 00 01 00 11 22 33",        // 64 KiB out of 3 bytes
        "09 00 00 00 F0 00 00 00 00",  // an offset of 0
    };
    for (const char* bytes : damaged) EXPECT_THROW(Unwrap(FromHex(bytes), 10'000), BadBytes) << bytes;
    std::string longer = Wrap(std::string(500, 'a'));
    // The low byte of 500 is F4, so the header now claims 501 bytes while the block still yields
    // 500.
    longer[0] = static_cast<char>(longer[0] + 1);
    EXPECT_THROW(Unwrap(longer, 10'000), BadBytes);
    // No block of that size holds 4 GiB, though it does begin well.
    longer.replace(0, 4, 4, '\xFF');
    EXPECT_THROW(Unwrap(longer, 8), BadBytes);
}

TEST(Wrapper, GivesNoMoreThanIsWanted) {
    const std::string bomb = Wrap("start" + std::string(50'000'000, 'x'));
    EXPECT_LT(bomb.size(), 300'000u);
    // Fifty million bytes were wrapped, but only the eight asked for are produced, so the caller's
    // limit also bounds the memory.
    EXPECT_EQ(Unwrap(bomb, 8), "startxxx");
    EXPECT_EQ(Unwrap(Wrap("abc"), 2), "ab");
}

TEST_F(Frames, ArriveWithoutAPayloadThatIsTooLong) {
    std::string stream;
    WriteFrame(stream, {.Type = 2, .FuncId = 7, .PacketId = 9, .Data = std::string(50'000'000, 'x')}, true);
    FrameCutter cutter;
    // Everything arrives in one go. The payload is over the limit for a frame, yet the packet
    // number in front of it comes through.
    cutter.End() = stream;
    const auto frame = ReadFrame(*cutter.Next());
    ASSERT_TRUE(frame);
    EXPECT_EQ(frame->PacketId, 9u);
    EXPECT_TRUE(frame->IsDamaged);
    EXPECT_EQ(frame->Data, "");
}

TEST_F(Frames, KeepOnlyTheStartOfALongBody) {
    // The body is 40 MiB and arrives in pieces of 1 MiB.
    constexpr std::size_t piece = 1 << 20, size = 40 * piece;
    const std::string next = FromHex("00 00 00 03 00 00 05");
    for (const bool isWrapped : {false, true}) {
        FrameCutter cutter;
        // The reference is kept across the calls of Next(), so it has to stay the cutter's one
        // buffer, which Next() shortens.
        std::string& waiting = cutter.End();
        waiting.resize(4);
        BaseTypeByte::WriteInt(waiting, static_cast<std::int32_t>(size | (isWrapped ? WrappedBit : 0)), 0);
        // A header with packet number 9 that announces a payload of 7F FF FF FF bytes, far more
        // than the body has.
        waiting += FromHex("84 00 02 00 00 00 09 7F FF FF FF");
        // The length in front does not count towards the body, hence the 4: eleven of its bytes
        // are already there.
        for (std::size_t left = size - (waiting.size() - 4); left > 0;) {
            ASSERT_FALSE(cutter.Next());
            // Next() runs before each new piece and drops what lies past the kept start, so the
            // buffer stays within 3 MiB while 40 MiB pass through.
            ASSERT_LE(waiting.size(), 3 * piece);
            const std::size_t count = std::min(left, piece);
            waiting.append(count, 'x');
            left -= count;
        }
        waiting += next;
        const auto body = cutter.Next();
        ASSERT_TRUE(body);
        // The length still tells the full size, although only the start of the body was kept.
        EXPECT_EQ(body->length, size);
        const auto frame = ReadFrame(*body);
        // Unwrapped, the header is at the start and can be read. Marked as wrapped, the same bytes
        // are no valid wrapper, so no packet number comes out.
        EXPECT_EQ(frame ? frame->PacketId : 0, isWrapped ? 0u : 9u);
        // The dropped bytes were counted exactly, or the cutter would look for the next frame in
        // the wrong place.
        EXPECT_EQ(ReadFrame(*cutter.Next())->Type, 5);
    }
}

TEST_F(Frames, AreCutHoweverTheyArrive) {
    std::string stream;
    const MessageFrame frames[] = {{.Type = 1, .Data = std::string(121, 'a')},
                                   {.Type = 2, .Data = std::string(122, 'b')},
                                   {.Type = 3, .Data = std::string(70000, 'c')}};
    for (const MessageFrame& frame : frames) WriteFrame(stream, frame, true);
    // The first body has 128 bytes and travels as it is, the second has 129 and is wrapped.
    EXPECT_EQ(ToHex(stream.substr(0, 7)), "00 00 00 80 80 00 01");
    EXPECT_EQ(stream[4 + 128] & 0x40, 0x40);

    // Pieces of 1 and 7 bytes also split the length in front of a body, while the whole stream at
    // once brings three frames in one step.
    for (const std::size_t piece : {std::size_t{1}, std::size_t{7}, std::size_t{4096}, stream.size()}) {
        FrameCutter cutter;
        std::string seen;
        for (std::size_t at = 0; at < stream.size(); at += piece) {
            cutter.End() += stream.substr(at, piece);
            while (const auto body = cutter.Next()) seen += ReadFrame(*body)->Data;
        }
        EXPECT_EQ(seen, frames[0].Data + frames[1].Data + frames[2].Data) << piece;
    }
}

}  // namespace
