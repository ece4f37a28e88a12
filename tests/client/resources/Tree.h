/*
 * Gives a test a private client in a temporary folder: source files, the bundles packed from them,
 * a loader and an engine loop. Files are written first; Open then packs them, adds the loader and
 * steps until it is ready. Later changes reach the loader only after another Pack. Time moves just
 * when Step is called, and log lines are gathered from any thread.
 */
#pragma once

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <mutex>
#include <string>
#include <vector>

#include "client/core/Define.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/Registration.h"
#include "client/resources/vessa/Assets.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Manifest.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

/// A client with a packed content tree of its own, stepped by hand.
class ContentTree : public testing::Test {
protected:
    ContentTree() {
        engine::SetLogToConsole(false);
        engine::RegisterAssetTypes(engine::Types::All());
        engine::RegisterBasicAssets(engine::AssetKinds::All());
        client::RegisterResources(engine::Types::All());
        // A crashed run with the same process id may have left files here.
        std::filesystem::remove_all(folder);
        const auto data = folder / "Android/data/client/files";
        engine::SetAppFolders({folder / "packaged", data, folder / "cache", folder, folder});
    }
    ~ContentTree() override {
        // The loader's static state is cleared before the files under it are deleted.
        client::vessa::Assets::Clear();
        std::filesystem::remove_all(folder);
    }

    void Write(const std::string& name, const std::string& text) {
        engine::WriteFile(folder / "tree/Assets/Res" / name, text);
    }
    // Returns void because ASSERT_TRUE can stand only in such functions.
    void Pack(const std::filesystem::path& out) { ASSERT_TRUE(engine::Pack(folder / "tree", out)); }
    /// Packs what was written and starts the loader on it.
    void Open() {
        Pack(folder / "packaged");
        manager = engine::NewNode("Start")->Add<client::MBundleManager>();
        manager->LoadInitialize();
        Step(3);
        ASSERT_TRUE(manager->IsInitOver);
    }
    void Step(int frames = 1) {
        // Fixed frames of 0.1 s, so counts of frames can be converted to seconds.
        for (int i = 0; i < frames; ++i) loop.Step(0.1f);
    }
    bool Logged(const std::string& part) {
        const std::lock_guard lock(logging);
        return std::any_of(lines.begin(), lines.end(),
                           [&](const auto& line) { return line.find(part) != std::string::npos; });
    }
    static std::string TextOf(const std::shared_ptr<engine::Asset>& asset) {
        const auto text = std::dynamic_pointer_cast<engine::TextAsset>(asset);
        return text ? text->Bytes() : "nothing";
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("client-resources-" + std::to_string(getpid()));
    std::vector<std::string> lines;
    /// Downloads write from threads of their own.
    std::mutex logging;
    // Declared after the list and the mutex, hence destroyed before them, and before the loop, so
    // messages from the loop's own end are still received.
    engine::LogSubscription log{[this](const engine::LogEntry& entry) {
        const std::lock_guard lock(logging);
        lines.push_back(entry.text);
    }};
    engine::Loop loop;
    engine::Ref<client::MBundleManager> manager;
};
