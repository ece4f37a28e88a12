/*
 * Times the ways data gets into the program: assets already in memory, first loads from bundles,
 * pictures arriving in the background, unpacking an archive and a web request. Each group makes
 * its own files in a work folder, compares the engine's way with a hand-written one, and removes
 * the folder at the end. The three asset groups write a tree first and then call OpenTree, which
 * packs it and starts the loader. They also clear the static asset store afterwards, so the next
 * group does not meet their assets.
 */
#include <curl/curl.h>
#include <malloc.h>
#include <unistd.h>
#include <zip.h>

#include <filesystem>
#include <random>
#include <thread>
#include <unordered_map>

#include "benchmarks/Road.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/Registration.h"
#include "client/resources/vessa/Asset.h"
#include "client/resources/vessa/Assets.h"
#include "engine/asset/Archive.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Bundle.h"
#include "engine/asset/Manifest.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"
#include "engine/base/Replacement.h"
#include "engine/object/Types.h"
#include "engine/platform/WebRequest.h"
#include "engine/render/Display.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"

using namespace client;
namespace fs = std::filesystem;

namespace {

// The process id keeps simultaneous runs apart. Within one run every call gives the same path and
// empties it first, so a group must be done with its folder before the next one calls this.
fs::path WorkFolder() {
    const fs::path folder = fs::temp_directory_path() / ("client-bench-" + std::to_string(getpid()));
    fs::remove_all(folder);
    fs::create_directories(folder);
    return folder;
}

/// Packs the tree in the folder and starts the loader on it.
engine::Ref<MBundleManager> OpenTree(const fs::path& folder, engine::Loop& loop) {
    engine::RegisterAssetTypes(engine::Types::All());
    engine::RegisterBasicAssets(engine::AssetKinds::All());
    RegisterResources(engine::Types::All());
    // Packing takes the tree as it is now, so all files must be written and all asset kinds
    // registered before.
    engine::Pack(folder / "tree", folder / "packaged");
    engine::SetAppFolders({folder / "packaged", folder / "files", folder / "cache", folder, folder});
    const auto manager = engine::NewNode("Start")->Add<MBundleManager>();
    manager->LoadInitialize();
    // Carries the loop three steps on after the start of the loader, before the caller loads
    // anything.
    for (int i = 0; i < 3; ++i) loop.Step();
    return manager;
}

const Roads loading("asset-loads", [] {
    const fs::path folder = WorkFolder();
    std::vector<std::string> names;
    for (int i = 0; i < 1000; ++i) {
        names.push_back("Table/Text" + std::to_string(i) + ".txt");
        engine::WriteFile(folder / "tree/Assets/Res" / names.back(), "text");
    }
    engine::Loop loop;
    const auto manager = OpenTree(folder, loop);
    struct Known {
        std::shared_ptr<engine::Asset> asset;
        int users = 1;
    };
    std::unordered_map<std::string, Known> known;
    for (const std::string& name : names) {
        // Loads every asset once without unloading it, so the measured loads find it in memory.
        // The map gets the same asset with one user, under the full name that the lookups below
        // use.
        manager->LoadSync(name, [&](const auto& asset) { known[MBundleManager::SetAssetName(name)] = {asset}; });
    }
    std::size_t found = 0;
    const auto take = [&found](const std::shared_ptr<engine::Asset>& asset) { found += asset != nullptr; };
    Compare(
        "1,000 loads and unloads of assets in memory", "counting users in a hash map by the full name",
        [&] {
            // Every load is matched by an unload, so a round ends with the user counts it began
            // with.
            for (const std::string& name : names) manager->LoadSync(name, take);
            for (const std::string& name : names) manager->Unload(name);
        },
        [&] {
            for (const std::string& name : names) {
                // The result of find is used unchecked, because each name was entered during the
                // loading above. A user count goes from 1 to 2 here and back to 1 in the second
                // loop.
                Known& found = known.find(MBundleManager::SetAssetName(name))->second;
                ++found.users;
                take(found.asset);
            }
            for (const std::string& name : names) --known.find(MBundleManager::SetAssetName(name))->second.users;
        });
    vessa::Assets::Clear();
    fs::remove_all(folder);
});

const Roads opening("bundle-loads", [] {
    const fs::path folder = WorkFolder();
    std::vector<std::string> names;
    // Each file gets a folder of its own, and each folder becomes a bundle: F7/A.txt ends up in
    // f7.bundle.
    for (int i = 0; i < 3000; ++i) {
        names.push_back("F" + std::to_string(i) + "/A.txt");
        engine::WriteFile(folder / "tree/Assets/Res" / names.back(), "text");
    }
    // Cut only after all 3,000 files are written, so the loader knows every bundle but is asked
    // for the first 500.
    names.resize(500);
    engine::Loop loop;
    const auto manager = OpenTree(folder, loop);
    std::size_t found = 0;
    Compare(
        "first loads from 500 of 3,000 bundles", "opening them by hand",
        [&] {
            for (const std::string& name : names)
                manager->LoadSync(name, [&](const auto& asset) { found += asset != nullptr; });
            // Releases everything and steps the loop, so that the next round can load from the
            // bundles again.
            for (const std::string& name : names) manager->Unload(name);
            loop.Step();
        },
        [&] {
            std::vector<std::shared_ptr<engine::Bundle>> bundles;
            for (std::size_t i = 0; i < names.size(); ++i) {
                // Index i fits the name because names[i] begins with F and the same number. The
                // vector keeps all bundles open until the round ends.
                bundles.push_back(engine::Bundle::Open(folder / "packaged" / ("f" + std::to_string(i) + ".bundle")));
                found += bundles.back()->Load("A.txt") != nullptr;
            }
        });
    vessa::Assets::Clear();
    fs::remove_all(folder);
});

const Roads background("background-loads", [] {
    const fs::path folder = WorkFolder();
    std::vector<std::string> names;
    engine::Picture largest;
    for (const int side : {256, 512, 1024}) {
        largest = engine::Picture(side, side);
        // A pattern from the coordinates: the pixel at x = 300, y = 5 gets 300 % 256 = 44, 5 and
        // 1500 % 256 = 220.
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) largest.At(x, y) = {x % 256, y % 256, x * y % 256};
        // Encoded once for each size; the files of that size all get the same bytes.
        const std::string file = engine::WritePng(largest);
        // Gives 34 + 34 + 32 = 100 files: the last size stops at 32 because the total is reached.
        for (std::size_t i = 0; i < 34 && names.size() < 100; ++i) {
            names.push_back("Pic/" + std::to_string(side) + "-" + std::to_string(i) + ".png");
            engine::WriteFile(folder / "tree/Assets/Res" / names.back(), file);
        }
    }
    engine::Loop loop;
    engine::Display display(loop, {engine::DeviceKind::Headless, 64, 36, "Benchmark"});
    // Registered before OpenTree, since the packing in there already deals with the pictures.
    engine::RegisterRenderAssets(engine::AssetKinds::All());
    const auto manager = OpenTree(folder, loop);
    loop.FollowMachineClock();
    // Takes times the lambdas work out themselves, because the longest single frame matters here
    // and not the length of the whole round.
    CompareTimes(
        "the longest frame while 100 pictures arrive", "the longest of 32 uploads of the largest size",
        [&] {
            // Returns free heap memory to the system, so a round does not reuse what the one
            // before has left.
            malloc_trim(0);
            std::size_t arrived = 0;
            double longest = 0;
            for (const std::string& name : names) manager->LoadAsync(name, [&](const auto&) { ++arrived; });
            while (arrived < names.size()) longest = std::max(longest, Seconds([&] { loop.StepNow(); }));
            // Unloading and the step after it come after the last measured frame, so they do not
            // count in the result.
            for (const std::string& name : names) manager->Unload(name);
            loop.StepNow();
            return longest;
        },
        // Each into new memory, as there: the system takes long to hand that out.
        [&] {
            malloc_trim(0);
            std::vector<std::unique_ptr<engine::Texture>> textures;
            double longest = 0;
            for (int i = 0; i < 32; ++i) {
                textures.push_back(std::make_unique<engine::Texture>(largest, true));
                // Only this call is timed, not the construction of the texture. The vector keeps
                // the earlier textures alive, so their memory is not used again.
                longest = std::max(longest, Seconds([&] { textures.back()->DriverName(); }));
            }
            return longest;
        });
    vessa::Assets::Clear();
    fs::remove_all(folder);
});

/// 64 files of half a megabyte that compress to about a half.
fs::path MakeArchive(const fs::path& folder) {
    const fs::path file = folder / "a.zip";
    // The fixed seed gives the same texts, and so the same archive, in every run.
    std::mt19937 random(1);
    std::vector<std::string> texts;
    for (int i = 0; i < 64; ++i) {
        std::string text(1 << 19, ' ');
        // Sixteen different letters carry 4 bits of information in each byte of 8, hence the half.
        for (char& c : text) c = static_cast<char>('a' + random() % 16);
        texts.push_back(std::move(text));
    }
    // zip_source_buffer does not copy the data, and the library reads it only in zip_close. The
    // texts must therefore stay alive and unchanged until then.
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (std::size_t i = 0; i < texts.size(); ++i)
        zip_file_add(archive, (std::to_string(i) + ".bundle").c_str(),
                     zip_source_buffer(archive, texts[i].data(), texts[i].size(), 0), 0);
    zip_close(archive);
    return file;
}

const Roads unpacking("unpacking", [] {
    const fs::path folder = WorkFolder();
    const fs::path file = MakeArchive(folder);
    fs::create_directories(folder / "plain");
    Compare(
        "unpacking 32 MB, safe on the disk", "the archive library, file by file with a flush",
        [&] {
            std::atomic<int> done = 0;
            const std::atomic<bool> isCancelled = false;
            // Making the replacement, filling it, applying it and the final Keep all count in the
            // time, as does opening the archive.
            engine::Replacement files(folder / "out");
            engine::Archive(file).UnpackTo(files, done, isCancelled);
            files.Apply();
            engine::Replacement::Keep(folder / "out");
        },
        [&] {
            zip_t* archive = zip_open(file.c_str(), ZIP_RDONLY, nullptr);
            // One buffer of 65,536 bytes serves all entries; a file of 524,288 bytes takes at
            // least eight reads.
            std::string piece(1 << 16, '\0');
            for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
                zip_file_t* entry = zip_fopen_index(archive, static_cast<zip_uint64_t>(i), 0);
                engine::OutputFile file(folder / "plain" / std::to_string(i), engine::OutputFile::Content::Dropped);
                while (const auto size = zip_fread(entry, piece.data(), piece.size()))
                    file.Write({piece.data(), static_cast<std::size_t>(size)});
                // Flushed file by file, so the cost of getting the data to the disk is paid within
                // the measured time.
                file.Flush();
                zip_fclose(entry);
            }
            // Closes the archive without writing, as it was only read.
            zip_discard(archive);
        });
    fs::remove_all(folder);
});

// Write callback for curl, which hands over size * count bytes without a closing zero. It must
// return that same number, since curl takes another one as an error and stops the transfer.
std::size_t Append(char* data, std::size_t size, std::size_t count, void* text) {
    static_cast<std::string*>(text)->append(data, size * count);
    return size * count;
}

const Roads requests("web-requests", [] {
    const fs::path folder = WorkFolder();
    // 32 << 20 is 33,554,432 bytes. They are read through a file address, so no network affects
    // the times.
    engine::WriteFile(folder / "large", std::string(32 << 20, 'x'));
    const std::string address = "file://" + (folder / "large").string();
    engine::Loop loop;
    std::size_t size = 0;
    Compare(
        "a web request for 32 MB", "the web library, into memory",
        [&] {
            const auto request = engine::WebRequest::Start({address});
            request->Finish();
            size += request->Body().size();
            loop.Step();
        },
        // On a thread of its own, as there: it gets new memory, which takes longer to fill than what others have left.
        [&] {
            // Joined at once, so the captured variables outlive the thread and only one thread at
            // a time changes size. Starting and joining it count in the time.
            std::thread([&] {
                std::string body;
                CURL* curl = curl_easy_init();
                curl_easy_setopt(curl, CURLOPT_URL, address.c_str());
                curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &Append);
                curl_easy_setopt(curl, CURLOPT_WRITEDATA, &body);
                curl_easy_perform(curl);
                curl_easy_cleanup(curl);
                size += body.size();
            }).join();
        });
    fs::remove_all(folder);
});

}  // namespace
