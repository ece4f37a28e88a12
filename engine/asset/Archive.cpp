#include "engine/asset/Archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Replacement.h"

namespace engine {
namespace fs = std::filesystem;

namespace {

constexpr std::uint64_t LargestPiece = 1 << 24;

using EntryFile = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

/// Null when the archive is damaged there.
EntryFile OpenEntry(zip* archive, int index) {
    return {zip_fopen_index(archive, static_cast<zip_uint64_t>(index), 0), zip_fclose};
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

void Archive::UnpackTo(Replacement& files, std::atomic<int>& done, const std::atomic<bool>& isCancelled) {
    for (int i = 0; i < Count(); ++i, ++done) {
        const std::string name = NameOf(i);
        if (name.ends_with('/'))
            files.AddFolder(name);
        else
            WriteEntry(i, files.Add(name), isCancelled);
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
