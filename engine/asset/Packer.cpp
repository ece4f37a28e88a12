/*
 * Packs a content tree in fixed steps. Collect assigns the files to bundles in a Plan, the loader
 * manifest is derived from that and added as a bundle, and then the hashes and dependencies of the
 * bundles make up the platform manifest. Only after that are bundles written, and just those whose
 * hash differs from the list of the last run or whose file is gone. The new list of hashes is
 * written last.
 */
#include "engine/asset/Packer.h"

#include <zip.h>

#include <algorithm>
#include <ctime>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/asset/Content.h"
#include "engine/asset/Manifest.h"
#include "engine/base/Digest.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

/// A date that zip files can hold in every time zone. Real dates would make each packing differ.
constexpr std::time_t EntryTime = 315619200;

struct PackedFile {
    /// "Assets/Res/UI2/Login.prefab"
    std::string name;
    std::string bytes;
};

// The manifests that Pack adds later go into bundles but not into bundleOf, so a text that names
// them creates no dependency.
struct Plan {
    /// By bundle name, in alphabetical order, so that the same tree always gives the same bundles.
    std::map<std::string, std::vector<PackedFile>> bundles;
    /// By full asset name.
    std::map<std::string, std::string> bundleOf;
};

/// "UI2/Widgets" becomes "ui2_widgets.bundle".
std::string BundleName(std::string path) {
    path = Lower(path);
    std::replace_if(
        path.begin(), path.end(), [](char c) { return c == '/' || c == '.' || c == ' '; }, '_');
    return (path.empty() ? "root" : path) + ".bundle";
}

/// Files of one folder go into one bundle, a scene into one of its own.
std::string BundleFor(const fs::path& relative) {
    // "Scene/Harbour.scene" goes to "scene_harbour.bundle", but "Scene/Harbour.prefab" to
    // "scene.bundle".
    if (Lower(relative.extension().string()) == ".scene")
        return BundleOfScene(fs::path(relative).replace_extension().generic_string());
    return BundleName(relative.parent_path().generic_string());
}

// Goes on after a bad file, so that one run logs them all; the plan is then incomplete and must
// not be used.
bool Collect(const fs::path& content, Plan& plan) {
    const fs::path root = content / ResourceFolder;
    std::error_code error;
    std::vector<fs::path> paths;
    for (const auto& entry : fs::recursive_directory_iterator(root, error))
        if (entry.is_regular_file() && entry.path().filename().string().front() != '.') paths.push_back(entry.path());
    if (error || paths.empty()) {
        LogError("There is no content below " + root.string());
        return false;
    }
    // The order of a directory walk is unspecified, and the hash of a bundle depends on the order
    // of its files.
    std::sort(paths.begin(), paths.end());

    bool good = true;
    // Bundle and lower-case file name. "Icon.png" and "icon.png" in one folder clash, and so do
    // equal names in the folders "a b" and "a.b", which both become "a_b.bundle".
    std::set<std::pair<std::string, std::string>> taken;
    for (const fs::path& path : paths) {
        const fs::path relative = path.lexically_relative(root);
        const std::string bundle = BundleFor(relative);
        auto bytes = ReadFile(path);
        if (!bytes) {
            LogError("Cannot be read: " + path.string());
            good = false;
        } else if (!taken.emplace(bundle, Lower(path.filename().string())).second) {
            LogError("Two files of the bundle " + bundle + " are named " + path.filename().string());
            good = false;
        } else {
            const std::string name = std::string(ResourceFolder) + relative.generic_string();
            plan.bundleOf[name] = bundle;
            plan.bundles[bundle].push_back({name, std::move(*bytes)});
        }
    }
    return good;
}

/// Other bundles whose assets the files of this one name.
std::set<std::string> Dependencies(const Plan& plan, const std::string& bundle) {
    std::set<std::string> texts;
    for (const PackedFile& file : plan.bundles.at(bundle)) {
        // Only files that begin with a brace are read as JSON; others, and those that do not
        // parse, add no dependencies.
        if (file.bytes.empty() || file.bytes.front() != '{') continue;
        const Json json = Json::parse(file.bytes, nullptr, /*allow_exceptions=*/false, /*ignore_comments=*/true);
        if (!json.is_discarded()) texts.merge(TextsIn(json));
    }
    std::set<std::string> needed;
    for (const std::string& text : texts) {
        // Each text is tried as an asset name, full or below the resource folder; ordinary words
        // just find nothing.
        const auto found =
            plan.bundleOf.find(text.starts_with(ResourceFolder) ? text : std::string(ResourceFolder) + text);
        if (found != plan.bundleOf.end() && found->second != bundle) needed.insert(found->second);
    }
    return needed;
}

/// Bundles keep what they need, and two that need each other keep both for ever.
void WarnOfCircles(const BundleManifest& manifest) {
    for (const auto& entry : manifest.bundles)
        for (const std::string& needed : entry.dependencies) {
            // If A needs B and B needs A, the list for B holds A. One such need is enough, so a
            // bundle is warned of once at most.
            const auto back = manifest.AllDependencies(needed);
            if (std::find(back.begin(), back.end(), entry.name) == back.end()) continue;
            LogWarning("Once loaded, " + entry.name + " stays: it needs " + needed +
                       ", which needs it too. Put what both share into a folder of its own.");
            break;
        }
}

std::string HashOf(const std::vector<PackedFile>& files) {
    Md5 sum;
    for (const PackedFile& file : files) {
        sum.Add(file.name);
        sum.Add(file.bytes);
    }
    return sum.Text();
}

bool WriteBundle(const fs::path& file, const std::vector<PackedFile>& files) {
    int code = 0;
    // The library writes beside the file and replaces it when the archive is closed.
    zip* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
    bool good = archive != nullptr;
    for (const PackedFile& packed : files) {
        if (!good) break;
        // The library does not copy the bytes here but reads them in zip_close, so the files must
        // outlive the archive.
        zip_source_t* source = zip_source_buffer(archive, packed.bytes.data(), packed.bytes.size(), 0);
        const zip_int64_t index = zip_file_add(archive, packed.name.c_str(), source, ZIP_FL_ENC_UTF_8);
        good = index >= 0 &&
               zip_set_file_compression(archive, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0) == 0 &&
               zip_file_set_mtime(archive, static_cast<zip_uint64_t>(index), EntryTime, 0) == 0;
        // A source that was added belongs to the archive; only after a failed zip_file_add is it
        // still ours to free.
        if (index < 0) zip_source_free(source);
    }
    if (archive && (!good || zip_close(archive) != 0)) {
        zip_discard(archive);
        good = false;
    }
    if (!good) LogError("Cannot be written: " + file.string());
    return good;
}

/// Writes for the client's loader which asset lies in which bundle.
std::string LoaderManifest(const Plan& plan) {
    Json bundles = Json::array(), folders = Json::array(), assets = Json::array();
    std::map<std::string, std::size_t> folderIndex;
    for (const auto& [bundle, files] : plan.bundles) {
        for (const PackedFile& file : files) {
            const fs::path path = file.name;
            // The size is taken before the folder is pushed, so it is the place the folder will
            // have; a folder seen before keeps its number.
            const auto [folder, isNew] = folderIndex.emplace(path.parent_path().generic_string(), folders.size());
            if (isNew) folders.push_back(folder->first);
            assets.push_back({{"bundle", bundles.size()}, {"dir", folder->second}, {"name", path.filename().string()}});
        }
        // Pushed after its files, which is why bundles.size() above is already this bundle's
        // number.
        bundles.push_back(bundle);
    }
    const Json fields = {{"bundles", bundles}, {"dirs", folders}, {"assets", assets}};
    return Json({{"Plugins.Vessa.AssetsManifest", fields}}).dump();
}

/// The hashes of the last run, so that unchanged bundles are not written again.
std::map<std::string, std::string> OldHashes(const fs::path& out) {
    std::map<std::string, std::string> hashes;
    const Json json = Json::parse(ReadFile(out / "packed.json").value_or(""), nullptr, false);
    if (json.is_object())
        for (const auto& [name, hash] : json.items())
            if (hash.is_string()) hashes[name] = hash.get<std::string>();
    return hashes;
}

}  // namespace

std::string BundleOfScene(const std::string& scene) {
    return BundleName(scene);
}

bool Pack(const fs::path& content, const fs::path& out) {
    Plan plan;
    if (!Collect(content, plan)) return false;
    std::error_code error;
    fs::create_directories(out, error);

    const auto loader = LoaderManifest(plan);
    // Added once the loader manifest is made, which therefore does not list this bundle; the
    // platform manifest below does.
    plan.bundles["manifest.bundle"] = {{std::string(ResourceFolder) + "VessaConfig/Manifest.asset", loader}};

    BundleManifest manifest;
    Json entries = Json::array();
    for (const auto& [bundle, files] : plan.bundles) {
        const auto needed = Dependencies(plan, bundle);
        manifest.bundles.push_back({bundle, HashOf(files), {needed.begin(), needed.end()}});
        entries.push_back({{"name", bundle}, {"hash", manifest.bundles.back().hash}, {"dependencies", needed}});
    }
    // Must wait until all entries are there, since the first question fixes the manifest's index.
    WarnOfCircles(manifest);
    // Added after the loop, so the platform manifest has no entry for itself, yet it is hashed and
    // written like the rest.
    plan.bundles["AssetBundles"] = {{"AssetBundleManifest", Json({{"BundleManifest", {{"bundles", entries}}}}).dump()}};

    const auto old = OldHashes(out);
    Json hashes = Json::object();
    for (const auto& [bundle, files] : plan.bundles) {
        const std::string hash = HashOf(files);
        const auto known = old.find(bundle);
        const bool same = known != old.end() && known->second == hash && fs::exists(out / bundle, error);
        if (!same && !WriteBundle(out / bundle, files)) return false;
        hashes[bundle] = hash;
    }
    // Only bundles named in the old list are removed; other files in the folder stay.
    for (const auto& [bundle, hash] : old)
        if (!plan.bundles.contains(bundle)) fs::remove(out / bundle, error);
    return WriteFile(out / "packed.json", hashes.dump(1));
}

}  // namespace engine
