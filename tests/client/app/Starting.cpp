#include <gtest/gtest.h>

#include "client/app/Options.h"

namespace {

std::optional<client::Options> Read(std::vector<const char*> arguments) {
    arguments.insert(arguments.begin(), "game");
    return client::ReadOptions(static_cast<int>(arguments.size()), arguments.data());
}

TEST(Options, AreReadOrRefusedWhole) {
    const auto options = Read({"--size", "640x360", "--frames", "5", "--log", "info", "--headless", "--seed", "7"});
    ASSERT_TRUE(options);
    EXPECT_EQ(options->width, 640);
    EXPECT_EQ(options->height, 360);
    EXPECT_EQ(options->frames, 5);
    EXPECT_EQ(options->seed, 7u);
    EXPECT_TRUE(options->headless);
    EXPECT_EQ(options->logLevel, client::Logger::LogLevelType::Info);
    for (const std::vector<const char*>& bad :
         {std::vector<const char*>{"--size", "640"}, {"--frames"}, {"--frames", "-1"}, {"--log", "loud"}, {"extra"}})
        EXPECT_FALSE(Read(bad)) << bad[0];
}

}  // namespace
