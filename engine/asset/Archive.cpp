#include "engine/asset/Archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Files.h"

namespace engine {
namespace fs = std::filesystem;

namespace {

/// Entries are unpacked into this folder first: no asset and no bundle is looked for here.
constexpr const char* WorkFolder = ".unpacking";

constexpr std::uint64_t LargestPiece = 1 << 24;

/// An empty folder that goes with its contents.
class TemporaryFolder {
public:
    explicit TemporaryFolder(fs::path path) : mPath(std::move(path)) {
        fs::remove_all(mPath);
        fs::create_directories(mPath);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() {
        std::error_code ignored;
        fs::remove_all(mPath, ignored);
    }
    fs::path operator/(const std::string& name) const { return mPath / name; }

private:
    fs::path mPath;
};

using EntryFile = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

/// Null when the archive is damaged there.
EntryFile OpenEntry(zip* archive, int index) {
    return {zip_fopen_index(archive, static_cast<zip_uint64_t>(index), 0), zip_fclose};
}

/// Makes a folder, also where an earlier archive has left a file.
void MakeFolder(const fs::path& folder) {
    std::error_code ignored;
    for (fs::path part = folder; !fs::is_directory(part); part = part.parent_path()) fs::remove(part, ignored);
    fs::create_directories(folder);
}

}  // namespace

Archive::Archive(const fs::path& file) : mFile(file) {
    int code = 0;
    // Not with the library's consistency check: it refuses archives that were written as a stream.
    mArchive = zip_open(file.c_str(), ZIP_RDONLY, &code);
    if (mArchive) return;
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw ArchiveError(file.string() + " cannot be opened: " + text);
}

Archive::~Archive() {
    zip_discard(mArchive);
}

int Archive::Count() const {
    return static_cast<int>(zip_get_num_entries(mArchive, 0));
}

std::string Archive::NameOf(int index) const {
    const char* found = zip_get_name(mArchive, static_cast<zip_uint64_t>(index), 0);
    std::string name = found ? found : "";
    std::replace(name.begin(), name.end(), '\\', '/');
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(mArchive, static_cast<zip_uint64_t>(index), 0, &system, &attributes);
    if (name.empty() || (system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16)))
        throw ArchiveError(mFile.string() + " has an entry that is no file: " + name);
    return name;
}

void Archive::UnpackTo(const fs::path& folder, const std::set<std::string>& last, std::atomic<int>& done,
                       const std::atomic<bool>& isCancelled) {
    struct Move {
        fs::path from, to;
        bool isLast;
    };
    std::vector<Move> moves;
    std::set<fs::path> folders{folder};
    try {
        const TemporaryFolder work(folder / WorkFolder);
        for (int i = 0; i < Count(); ++i, ++done) {
            const std::string name = NameOf(i);
            const auto target = PathBelow(folder, name);
            if (!target) throw ArchiveError(mFile.string() + " has an entry that leads out of the folder: " + name);
            const bool isFolder = name.ends_with('/');
            folders.insert(isFolder ? *target : target->parent_path());
            if (isFolder) continue;
            moves.push_back({work / std::to_string(i), *target, last.contains(name)});
            WriteEntry(i, moves.back().from, isCancelled);
        }
        std::stable_partition(moves.begin(), moves.end(), [](const Move& move) { return !move.isLast; });
        // An earlier archive may have left a folder where a file comes now.
        for (const Move& move : moves)
            if (fs::is_directory(move.to)) fs::rename(move.to, fs::path(move.from) += ".old");
        for (const fs::path& needed : folders) MakeFolder(needed);
        for (const Move& move : moves) fs::rename(move.from, move.to);
        for (const fs::path& changed : folders) FlushFolder(changed);
    } catch (const std::system_error& error) {
        throw ArchiveError(error.what());
    }
}

ArchiveError Archive::Damage(int index) const {
    mIsDamaged = true;
    return ArchiveError(mFile.string() + " is damaged at " + NameOf(index));
}

std::string Archive::Read(int index) const {
    const std::lock_guard lock(mReading);
    const EntryFile entry = OpenEntry(mArchive, index);
    if (!entry) throw Damage(index);
    zip_stat_t stat;
    std::string bytes;
    bool isWhole = zip_stat_index(mArchive, static_cast<zip_uint64_t>(index), 0, &stat) == 0;
    // The size is only a promise: memory grows with what is really there.
    while (isWhole && bytes.size() < stat.size) {
        const std::size_t begin = bytes.size();
        const std::size_t count = std::min<std::uint64_t>(stat.size - begin, LargestPiece);
        bytes.resize(begin + count);
        isWhole = zip_fread(entry.get(), bytes.data() + begin, count) == static_cast<zip_int64_t>(count);
    }
    // Asks for one byte more than there is: the checksum is only tested at the end of the entry.
    char more;
    if (!isWhole || zip_fread(entry.get(), &more, 1) != 0) throw Damage(index);
    return bytes;
}

void Archive::WriteEntry(int index, const fs::path& file, const std::atomic<bool>& isCancelled) {
    const EntryFile entry = OpenEntry(mArchive, index);
    if (!entry) throw Damage(index);
    OutputFile output(file, OutputFile::Content::Dropped);
    std::vector<char> piece(1 << 16);
    for (;;) {
        if (isCancelled) throw ArchiveError("cancelled");
        // The end is reported only when the sum of the entry is right.
        const zip_int64_t count = zip_fread(entry.get(), piece.data(), piece.size());
        if (count < 0) throw Damage(index);
        if (count == 0) return output.Flush();
        output.Write({piece.data(), static_cast<std::size_t>(count)});
    }
}

}  // namespace engine
