/*
 * Fetches a ten-byte file from a FileServer over HTTP, whole, in ranges and with a cut connection.
 * Get folds each outcome into one string, so a test compares status and body at once.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "demo/server/FileServer.h"
#include "engine/base/Files.h"
#include "engine/platform/WebStream.h"

namespace {

class Files : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(engine::WriteFile(folder / "res/a.zip", "0123456789")); }
    void TearDown() override { std::filesystem::remove_all(folder); }

    /// The status and the body, up to where it breaks.
    std::string Get(const std::string& path, const std::string& range = {}) {
        engine::WebStream stream(
            {.address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/" + path, .range = range});
        std::string body;
        try {
            stream.Open();
            // Pieces of four bytes make the body grow step by step, so what came before a break is
            // kept. An empty piece means the end.
            for (std::string piece = stream.Read(4); !piece.empty(); piece = stream.Read(4)) body += piece;
            return std::to_string(stream.Status()) + " " + body;
        } catch (const engine::WebError&) {
            return "broken " + body;
        }
    }

    // The process id keeps test runs side by side out of each other's folder.
    std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("served-" + std::to_string(getpid()));
    demo::FileServer server{0, folder};
};

TEST_F(Files, ComeWholeAndInRanges) {
    EXPECT_EQ(Get("res/a.zip"), "200 0123456789");
    EXPECT_EQ(Get("res/a.zip", "2-4"), "206 234");
    EXPECT_EQ(Get("res/a.zip", "7-"), "206 789");
    // Updates ask up to the size, which is one too many.
    EXPECT_EQ(Get("res/a.zip", "7-10"), "206 789");
    // The last byte has index 9, so a range from 10 on has nothing to give.
    EXPECT_EQ(Get("res/a.zip", "10-"), "broken ");
    EXPECT_EQ(Get("res/b.zip"), "broken ");
}

TEST_F(Files, BreakOffOnceOnRequest) {
    server.CutNext(3);
    EXPECT_EQ(Get("res/a.zip").substr(0, 7), "broken ");
    // The cut is used up, so the rest from byte 3 arrives complete.
    EXPECT_EQ(Get("res/a.zip", "3-10"), "206 3456789");
}

}  // namespace
