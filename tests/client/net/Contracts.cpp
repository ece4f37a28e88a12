/*
 * Checks contracts, messages described by a class name and named fields, against the exact bytes
 * they are written as. Most cases go both ways: fields are set and encoded, then the bytes are
 * decoded and encoded again and must come out the same. The rest settle what happens to unknown
 * fields, repeated fields and damaged bytes, and to names a program gets wrong. Bad input raises
 * BadBytes and a wrong name std::logic_error, so the two can be handled apart.
 */
#include <gtest/gtest.h>

#include "client/net/Bytes.h"
#include "client/net/contracts/Contract.h"
#include "tests/client/net/Hex.h"

using namespace client;

namespace {

TEST(Contracts, WriteWhatTheirDescriptionSays) {
    struct Case {
        const char* className;
        void (*fill)(Contract&);
        const char* bytes;
    };
    // A tag is the field number times 8 plus the kind of value: 0A is field 1 as text, 68 is field
    // 13 as a number. Numbers that were not set are still written as 0 where the class asks for
    // it, while texts that were not set are left out.
    const Case cases[] = {
        {"ChatMessageContent", [](Contract& c) { c.SetText("Content", "hi"); }, "0A 02 68 69 18 00 28 00 30 00 68 00"},
        {"ChatMessageContent",
         [](Contract& c) {
             // Three texts are set to empty but only two are written, as 0A 00 and 42 00. Whether
             // an empty text is kept depends on the field.
             c.SetText("Content", "");
             c.SetText("SoundKey", "");
             c.SetNumber("BigImageId", 0);
             c.SetText("SoundData", "");
         },
         "0A 00 18 00 28 00 30 00 42 00 68 00"},
        {"CharacterSimpleInfo",
         [](Contract& c) {
             // Set in the opposite order to show that fields are written by their number: RoleId
             // comes out first, as field 4.
             c.SetNumber("Serverid", 9);
             c.SetNumber("RoleId", 7);
         },
         "20 07 28 09 40 00 48 00"},
        {"SyncPathPos", [](Contract&) {}, "08 00 15 00 00 00 00 1D 00 00 00 00 20 00"},
        {"SyncPathPos", [](Contract& c) { c.SetReal("X", 1.5f); }, "08 00 15 00 00 C0 3F 1D 00 00 00 00 20 00"},
        {"BagBaseData", [](Contract& c) { c.SetMessage("Items"); }, "08 00 10 00 1A 00 20 00"},
        {"__RPC_Logic_ClientErrorMessage_ARG_int32_errorType_string_errorMsg__",
         [](Contract& c) { c.SetNumber("ErrorType", -1); }, "08 FF FF FF FF FF FF FF FF FF 01"},
        {"Int32Array",
         [](Contract& c) {
             // Each number of the list gets a tag of its own, and a 0 among them is written too,
             // or the list would become shorter.
             for (const int i : {1, 0, 3}) c.SetNumber("Items", i);
         },
         "08 01 08 00 08 03"},
        {"Dict_int_int_Data", [](Contract& c) { c.SetMessage("Data"); }, "0A 04 08 00 10 00"},
        {"MapNpcInfo", [](Contract& c) { c.SetNumber("Alive", 2); }, "08 00 10 01"},
        {"PositionData", [](Contract& c) { c.SetMessage("Pos"); }, "0A 04 08 00 10 00"},
        {"SceneAsyncData", [](Contract&) {}, ""},
    };
    for (const Case& one : cases) {
        Contract contract(one.className);
        one.fill(contract);
        EXPECT_EQ(ToHex(contract.Encode()), one.bytes) << one.className;
        EXPECT_EQ(ToHex(Contract::Decode(one.className, FromHex(one.bytes)).Encode()), one.bytes) << one.className;
    }
}

TEST(Contracts, KeepWhatTheyDoNotDeclare) {
    // Field 4, and 100 as a group with a number inside.
    const std::string bytes = FromHex("20 05 A3 06 08 01 A4 06") + Contract("PlayerInfoMsg").Encode();
    const std::string again = Contract::Decode("PlayerInfoMsg", bytes).Encode();
    // The unknown fields stood in front but come out behind the known ones, byte for byte. The
    // group's tag A3 06 is 803, that is 100 * 8 + 3, and A4 06 ends it.
    EXPECT_EQ(ToHex(again.substr(again.size() - 8)), "20 05 A3 06 08 01 A4 06");
    EXPECT_EQ(Contract::Decode("Dict_int_int", FromHex("0A 01 61")).Encode(), FromHex("0A 01 61"));
}

TEST(Contracts, OfAFieldThatComesTwiceTheLastCounts) {
    // The bytes hold the number 1, the text "a", the number 2 and the text "b". The second number
    // replaces the first, but ResourceURL is a list, so its texts add up.
    const Contract info = Contract::Decode("VersionInfo", FromHex("08 01 1A 01 61 08 02 1A 01 62"));
    EXPECT_EQ(info.Number("SmallVersion"), 2);
    EXPECT_EQ(info.Count("ResourceURL"), 2u);
    EXPECT_EQ(info.Text("ResourceURL", 1), "b");
    // An index past the end gives an empty text and does not throw; Count tells the difference.
    EXPECT_EQ(info.Text("ResourceURL", 2), "");
    EXPECT_EQ(ToHex(info.Encode()), "08 02 1A 01 61 1A 01 62");
}

TEST(Contracts, RefuseDamage) {
    // The long number takes eleven bytes, one more than a 64-bit value can need.
    const char* const damaged[] = {
        "08",        // a number without its value
        "0A 05 61",  // a text that ends too early
        "08 FF FF FF FF FF FF FF FF FF FF 01",
        "10 01",           // a list of items as a number
        "12 02 08",        // an item that ends too early
        "12 03 0A 7F 61",  // and a text in it that would lead out of it
        "00",
        "1C",  // no field; the end of a group that never began
    };
    for (const char* bytes : damaged)
        EXPECT_THROW(Contract::Decode("ChatMessageContent", FromHex(bytes)), BadBytes) << bytes;
}

TEST(Contracts, AnUnknownNameIsAMistakeInTheProgram) {
    EXPECT_THROW(Contract("ChatMessageContents"), std::logic_error);
    Contract item("ChatMessageItem");
    // Names are matched with their case, so "id" is not "Id". The next line shows that the kind of
    // value has to match as well.
    EXPECT_THROW(item.SetNumber("id", 1), std::logic_error);
    EXPECT_THROW(item.SetText("Id", "1"), std::logic_error);
}

}  // namespace
