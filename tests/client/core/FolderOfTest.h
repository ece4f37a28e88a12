/*
 * Points the application folders at a temporary directory for the lifetime of one object, then
 * restores the old folders and deletes the directory.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/base/Files.h"

namespace client {

/// Gives a test application folders of its own, which go with it.
class FolderOfTest {
public:
    FolderOfTest() {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        // Suite, test and process id make the name unique, so test processes running side by side
        // do not share files.
        root = std::filesystem::temp_directory_path() /
               (std::string(test->test_suite_name()) + "." + test->name() + "." + std::to_string(getpid()));
        engine::SetAppFolders({root / "package", root / "files", root / "cache", root, root});
        std::filesystem::create_directories(root / "package");
        std::filesystem::create_directories(root / "files");
    }
    ~FolderOfTest() {
        engine::SetAppFolders(mBefore);
        std::filesystem::remove_all(root);
    }

    void Write(const std::string& name, std::string_view text) const { engine::WriteFile(root / name, text); }
    std::string Read(const std::string& name) const { return engine::ReadFile(root / name).value_or("(none)"); }

    std::filesystem::path root;

private:
    // Initialized before the constructor body runs, so it still catches the folders that were set
    // before.
    engine::Folders mBefore = engine::AppFolders();
};

}  // namespace client
