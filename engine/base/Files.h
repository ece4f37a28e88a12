#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace engine {

/// The folders of the application. Tests point them at a folder of their own.
struct Folders {
    /// The application's own files; read only.
    std::filesystem::path packaged;
    /// Ends in "Android/data/APP/files", as on the phone.
    std::filesystem::path persistent;
    std::filesystem::path cache;
    /// Where the program itself stands.
    std::filesystem::path application;
    std::filesystem::path working;
};
const Folders& AppFolders();
void SetAppFolders(Folders folders);
/// The usual places for an application of that name.
Folders DefaultFolders(const std::filesystem::path& content, std::string_view application);

/// A file that is written piece by piece. Failures are thrown as std::system_error.
class OutputFile {
public:
    enum class Content { Dropped, Kept };
    /// Makes the file when it is missing.
    OutputFile(const std::filesystem::path& file, Content content);
    OutputFile(const OutputFile&) = delete;
    ~OutputFile();

    /// Appends.
    void Write(std::string_view bytes);
    /// Returns once everything written is on the device.
    void Flush();
    void Clear();
    std::int64_t Length() const;

private:
    void Check(bool good) const;

    std::string mName;
    int mHandle;
};

/// Empty when the file cannot be read to its end.
std::optional<std::string> ReadFile(const std::filesystem::path& file);
/// The same. `error` says why: std::errc::io_error where worn-out storage has lost it.
std::optional<std::string> ReadFile(const std::filesystem::path& file, std::error_code& error);
/// Writes beside the file, flushes, and only then takes its place: a crash leaves the old one or the new one, and so do
/// several writers at once. Makes the folders on the way. False, with nothing left behind, when it cannot be written.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes);
/// Removes what writers that were killed have left beside their files, in the folder and all below it.
void DropUnfinished(const std::filesystem::path& folder);
/// Returns when the names in a folder are on the device. A power cut before that may bring back the old file.
void FlushFolder(const std::filesystem::path& folder);
/// `relative` below `folder`; empty when it is absolute or leads out of it, also through links.
std::optional<std::filesystem::path> PathBelow(const std::filesystem::path& folder,
                                               const std::filesystem::path& relative);

}  // namespace engine
