/*
 * Holds the folders of the application, reads and writes whole files, and keeps relative paths
 * inside a folder. WriteFile sends its bytes through an OutputFile into a neighbour of the target,
 * marked with the id of the writing thread, and then renames it. DropUnfinished knows such
 * neighbours by that mark and removes those whose thread is gone. OutputFile reports failures by
 * throwing, while the free functions turn them into empty results or false.
 */
#include "engine/base/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <system_error>

namespace engine {
namespace {

/// Stands between the name of a file that is being written and the id of the thread that writes it.
constexpr std::string_view Writing = ".writing";

// Made at the first call, so the defaults use the working folder of that moment. SetAppFolders
// assigns to this same object: a reference from AppFolders shows the new folders afterwards.
Folders& Current() {
    static Folders folders = DefaultFolders(std::filesystem::current_path(), "client");
    return folders;
}

struct Closer {
    void operator()(std::FILE* stream) const { std::fclose(stream); }
};
using InputStream = std::unique_ptr<std::FILE, Closer>;

/// Whether a file was left by a writer that has ended: its name tells the thread.
bool IsLeft(const std::filesystem::path& file) {
    const std::string name = file.filename();
    const std::size_t mark = name.rfind(Writing);
    if (mark == name.npos) return false;
    const std::string writer = name.substr(mark + Writing.size());
    std::error_code ignored;
    // Linux answers for /proc/ID with the id of any living thread, not only of a process.
    // "a.json.writing4711" is therefore left over only when /proc/4711 is missing. Names without
    // pure digits behind the mark stay untouched.
    return !writer.empty() && writer.find_first_not_of("0123456789") == writer.npos &&
           !std::filesystem::exists("/proc/" + writer, ignored);
}

}  // namespace

const Folders& AppFolders() {
    return Current();
}
void SetAppFolders(Folders folders) {
    Current() = std::move(folders);
}

Folders DefaultFolders(const std::filesystem::path& content, std::string_view application) {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    // A variable that is set but empty counts as missing.
    const std::filesystem::path base = data && *data   ? std::filesystem::path(data)
                                       : home && *home ? std::filesystem::path(home) / ".local/share"
                                                       : std::filesystem::temp_directory_path();
    const auto device = base / application / "Android/data" / application;
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    return {content, device / "files", device / "cache", program.parent_path(), std::filesystem::current_path(error)};
}

OutputFile::OutputFile(const std::filesystem::path& file, Content content) : mName(file.string()) {
    const int fresh = content == Content::Dropped ? O_TRUNC : 0;
    // O_APPEND puts each write at the present end of the file, so after Clear the next one starts
    // at 0 without a seek.
    mHandle = open(file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC | fresh, 0644);
    // When this throws, the destructor does not run, so no invalid handle is closed.
    Check(mHandle >= 0);
}

OutputFile::~OutputFile() {
    close(mHandle);
}

void OutputFile::Check(bool good) const {
    // Reads errno, so it must follow the failed call with nothing in between that could change it.
    if (!good) throw std::system_error(errno, std::generic_category(), mName);
}

void OutputFile::Write(std::string_view bytes) {
    // The system may take only a part of the bytes, or be interrupted by a signal before it takes
    // any; the loop goes on with what is left.
    while (!bytes.empty()) {
        const ssize_t written = write(mHandle, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        Check(written > 0);
        bytes.remove_prefix(static_cast<std::size_t>(written));
    }
}

void OutputFile::Flush() {
    Check(fsync(mHandle) == 0);
}
void OutputFile::Clear() {
    Check(ftruncate(mHandle, 0) == 0);
}

std::int64_t OutputFile::Length() const {
    // This moves the file offset, which does not disturb Write: it appends wherever the offset
    // stands.
    const off_t length = lseek(mHandle, 0, SEEK_END);
    Check(length >= 0);
    return length;
}

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
    std::error_code ignored;
    return ReadFile(file, ignored);
}

std::optional<std::string> ReadFile(const std::filesystem::path& file, std::error_code& error) {
    if (!std::filesystem::is_regular_file(file, error)) return std::nullopt;
    const auto size = std::filesystem::file_size(file, error);
    if (error) return std::nullopt;
    // The size is only a promise. Room for one byte more shows the end at once where it is kept.
    std::string bytes(size + 1, '\0');
    std::size_t length = 0;
    const InputStream stream(std::fopen(file.c_str(), "rbe"));
    // The buffer grows as soon as it is full, so fread is never asked for 0 bytes, and a count of
    // 0 means the end or an error. A file that claims size 0 but has content starts with 1 byte of
    // room, then 2, then 4.
    while (const std::size_t count = stream ? std::fread(&bytes[length], 1, bytes.size() - length, stream.get()) : 0) {
        length += count;
        if (length == bytes.size()) bytes.resize(2 * length);
    }
    // fread returns 0 both at the end and on failure; only ferror tells them apart.
    if (!stream || std::ferror(stream.get())) {
        error.assign(errno, std::generic_category());
        return std::nullopt;
    }
    bytes.resize(length);
    return bytes;
}

bool WriteFile(const std::filesystem::path& file, std::string_view bytes) {
    std::error_code error;
    // A failure here is not looked at: opening the neighbour then fails and leads to false.
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), error);
    std::filesystem::path beside = file;
    // The thread id gives simultaneous writers of one file different neighbours, so their bytes
    // don't mix.
    beside += std::string(Writing) + std::to_string(gettid());
    try {
        OutputFile output(beside, OutputFile::Content::Dropped);
        output.Write(bytes);
        // Must come before the rename, or a crash could leave the final name on a file whose bytes
        // never reached the device.
        output.Flush();
        // Both names are in one folder, so the rename replaces the old file in one step. Its
        // failure is a filesystem_error, which the handler below catches as a system_error.
        std::filesystem::rename(beside, file);
        return true;
    } catch (const std::system_error&) {
    }
    std::filesystem::remove(beside, error);
    return false;
}

void DropUnfinished(const std::filesystem::path& folder) {
    using std::filesystem::recursive_directory_iterator;
    std::error_code error, ignored;
    recursive_directory_iterator entry(folder, std::filesystem::directory_options::skip_permission_denied, error);
    // A missing folder sets the error at once, and the loop does not start.
    for (; !error && entry != recursive_directory_iterator(); entry.increment(error))
        if (IsLeft(entry->path())) std::filesystem::remove(entry->path(), ignored);
}

void FlushFolder(const std::filesystem::path& folder) {
    // The parent path of a bare file name is empty and means the working folder.
    const int handle = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}

std::optional<std::filesystem::path> PathBelow(const std::filesystem::path& folder,
                                               const std::filesystem::path& relative) {
    if (relative.is_absolute()) return std::nullopt;
    std::error_code error;
    // Resolves links in the part of the path that exists, so the target itself may still be
    // missing.
    auto base = std::filesystem::weakly_canonical(folder, error);
    if (error) return std::nullopt;
    // A "/" at its end would count as one more name.
    if (!base.has_filename()) base = base.parent_path();
    const auto full = std::filesystem::weakly_canonical(base / relative, error);
    if (error) return std::nullopt;
    // Compares whole names, not characters: below "/data/app", the path "../app2/x" becomes
    // "/data/app2/x", which differs at "app2" and is refused, although the text begins alike.
    const auto [end, rest] = std::mismatch(base.begin(), base.end(), full.begin(), full.end());
    if (end != base.end()) return std::nullopt;
    return full;
}

}  // namespace engine
