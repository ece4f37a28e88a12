/*
 * Writes lists of MD5 digests for a folder and reads lists back, good and bad. The first test goes
 * the whole way over the disk; the second feeds texts straight to the reader.
 */
#include "client/resources/MakeMd5List.h"
#include "tests/client/resources/Tree.h"

using namespace client::HttpDownload;
namespace fs = std::filesystem;

namespace {

class DigestLists : public ContentTree {
protected:
    void SetUp() override {
        fs::create_directories(folder / "tree");
        // The list is written to the current folder under a fixed name, so the test moves into its
        // own.
        fs::current_path(folder);
    }
    // The current folder belongs to the whole process, and later tests expect the old one.
    void TearDown() override { fs::current_path(before); }
    const fs::path before = fs::current_path();
};

TEST_F(DigestLists, WhatIsWrittenCanBeRead) {
    engine::WriteFile("tree/empty.txt", "");
    engine::WriteFile("tree/a/b/abc.txt", "abc");
    ASSERT_TRUE(MakeMd5List::CreateMd5List("tree"));
    Md5FileListInfo info;
    ASSERT_TRUE(MakeMd5List::ReadMd5List(fs::path("md5list.txt"), "http://host/", info));
    EXPECT_EQ(info.m_Dic["empty.txt"]->strMd5, "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(info.m_Dic["a/b/abc.txt"]->strMd5, "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(info.m_Dic["a/b/abc.txt"]->strFileURL, "http://host/a/b/abc.txt");
    // The empty file adds 0 and "abc" adds 3.
    EXPECT_EQ(info.nAllFileSize, 3);
    EXPECT_FALSE(MakeMd5List::CreateMd5List("nowhere"));
}

TEST_F(DigestLists, ABadLineEndsTheListAndKeepsWhatCameBefore) {
    // Blank lines are skipped. A name that comes twice, a missing field or a size that is no
    // number ends the reading, so "b" in the second case is never reached. The log counts lines
    // from 0.
    const struct {
        const char* text;
        bool isGood;
        std::size_t entries;
        const char* log;
    } cases[] = {
        {"a,1F,10\n\nb,2e,5\n", true, 2, ""},
        {"a,1F,10\na,2e,5\nb,2e,5", false, 1, "byte fail"},
        {"a,1F,10\nb,2e", false, 1, "line = 1 b,2e"},
        {"a,1F,ten", false, 0, "byte fail"},
    };
    for (const auto& one : cases) {
        Md5FileListInfo info;
        EXPECT_EQ(MakeMd5List::ReadMd5List(std::string_view(one.text), "", info), one.isGood) << one.text;
        EXPECT_EQ(info.m_List.size(), one.entries) << one.text;
        EXPECT_TRUE(one.isGood || Logged(one.log)) << one.text;
    }
}

}  // namespace
