#include "engine/base/Replacement.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <string>
#include <system_error>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {
namespace fs = std::filesystem;

namespace {

/// Holds all that goes with the replacement: no asset and no bundle is looked for here.
constexpr const char* WorkFolder = ".unpacking";

/// Before each place in the list: whether something stood there.
constexpr char WasFree = '+', WasTaken = '=';
/// Behind the last place: storage that loses power may keep only a part of the list.
constexpr const char* ListEnd = "end";

/// Names the places, from before the first change until the new files are kept.
fs::path ListIn(const fs::path& folder) {
    return folder / WorkFolder / "list";
}
/// What stood at a place of the list.
fs::path OldIn(const fs::path& folder, std::size_t index) {
    return folder / WorkFolder / ("old" + std::to_string(index));
}

/// Each with its mark before it; none when nothing waits. Throws when they cannot be read.
std::vector<std::string> ReadPlaces(const fs::path& folder) {
    const fs::path list = ListIn(folder);
    const auto text = ReadFile(list);
    if (!text && fs::exists(list)) throw std::system_error(std::make_error_code(std::errc::io_error), list.string());
    if (!text) return {};
    auto places = Split(*text, '\0');
    const bool isWhole = places.back() == ListEnd;
    places.pop_back();
    // It may also give back zeros.
    const auto isPlace = [](const std::string& place) {
        return place.size() > 1 && (place[0] == WasFree || place[0] == WasTaken);
    };
    if (!isWhole || !std::ranges::all_of(places, isPlace)) throw std::runtime_error(list.string() + " is damaged");
    return places;
}

}  // namespace

Replacement::Replacement(const fs::path& folder) : mFolder(fs::weakly_canonical(folder)) {
    if (!Undo(mFolder)) throw std::system_error(std::make_error_code(std::errc::io_error), mFolder.string());
    fs::create_directories(mFolder / WorkFolder);
}

Replacement::~Replacement() {
    if (!mIsApplied) Undo(mFolder);
}

fs::path Replacement::PlaceOf(const fs::path& relative) const {
    const auto place = PathBelow(mFolder, relative);
    if (!place || place->lexically_relative(mFolder).begin()->string() == WorkFolder)
        throw fs::filesystem_error("leads out of the folder", relative, mFolder,
                                   std::make_error_code(std::errc::operation_not_permitted));
    // The name of a folder may end with a separator.
    return place->has_filename() ? *place : place->parent_path();
}

fs::path& Replacement::Put(const fs::path& place) {
    return mFiles[place] = mFolder / WorkFolder / std::to_string(mCount++);
}

void Replacement::NeedFolder(const fs::path& place) {
    if (fs::is_directory(place) || mFiles.contains(place)) return;
    NeedFolder(place.parent_path());
    fs::create_directory(Put(place));
}

fs::path Replacement::Add(const fs::path& relative) {
    const fs::path place = PlaceOf(relative);
    NeedFolder(place.parent_path());
    return Put(place);
}

void Replacement::AddFolder(const fs::path& relative) {
    NeedFolder(PlaceOf(relative));
}

void Replacement::Apply() {
    std::string list;
    for (const auto& [place, file] : mFiles)
        list += (fs::exists(place) ? WasTaken : WasFree) + place.lexically_relative(mFolder).string() + '\0';
    const fs::path written = mFolder / WorkFolder / "written";
    OutputFile output(written, OutputFile::Content::Dropped);
    output.Write(list + ListEnd);
    output.Flush();
    // Whole or not at all.
    fs::rename(written, ListIn(mFolder));
    FlushFolder(mFolder / WorkFolder);
    std::set<fs::path> changed;
    std::size_t index = 0;
    for (const auto& [place, file] : mFiles) {
        if (fs::exists(place)) fs::rename(place, OldIn(mFolder, index));
        fs::rename(file, place);
        changed.insert(place.parent_path());
        ++index;
    }
    for (const fs::path& folder : changed) FlushFolder(folder);
    mIsApplied = true;
}

void Replacement::Keep(const fs::path& folder) {
    std::error_code error;
    // The list goes first: what is left without it never comes back. If it stays, the old files must, too.
    const auto removed = fs::remove_all(ListIn(folder), error);
    if (error) return;
    if (removed > 0) FlushFolder(folder / WorkFolder);
    fs::remove_all(folder / WorkFolder, error);
}

bool Replacement::Undo(const fs::path& folder) {
    try {
        const auto places = ReadPlaces(folder);
        // An earlier attempt may have brought back some of them.
        for (std::size_t i = 0; i < places.size(); ++i) {
            const fs::path place = folder / places[i].substr(1), old = OldIn(folder, i);
            const bool waits = fs::exists(old);
            if ((waits || places[i][0] == WasFree) && fs::exists(place)) fs::remove_all(place);
            if (waits) fs::rename(old, place);
        }
    } catch (const std::exception& error) {
        LogError(std::string("Old files cannot be brought back: ") + error.what());
        return false;
    }
    Keep(folder);
    return true;
}

}  // namespace engine
