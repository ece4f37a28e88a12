#pragma once

#include <atomic>
#include <filesystem>
#include <mutex>
#include <stdexcept>
#include <string>

struct zip;

namespace engine {

class Replacement;

class ArchiveError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// A zip file. `Read` may be called on several threads at once, all else on one at a time.
class Archive {
public:
    /// Throws ArchiveError when it is missing or its list of entries is damaged.
    explicit Archive(const std::filesystem::path& file);
    Archive(const Archive&) = delete;
    ~Archive();

    int Count() const;
    /// With "/" between folders. Throws ArchiveError for a link and for an entry without a name.
    std::string NameOf(int index) const;
    /// Throws ArchiveError when the entry is damaged.
    std::string Read(int index) const;
    /// Whether an entry was damaged when it was read.
    bool IsDamaged() const { return mIsDamaged; }

    /// Adds all entries, whole and checked. An entry that would lead out of the folder, or is a link, is refused.
    /// `done` counts what is written; `isCancelled` ends it. Throws ArchiveError, and std::system_error as a
    /// Replacement.
    void UnpackTo(Replacement& files, std::atomic<int>& done, const std::atomic<bool>& isCancelled);

private:
    ArchiveError Damage(int index) const;
    void WriteEntry(int index, const std::filesystem::path& file, const std::atomic<bool>& isCancelled);

    std::filesystem::path mFile;
    zip* mArchive;
    mutable std::mutex mReading;
    mutable std::atomic<bool> mIsDamaged = false;
};

}  // namespace engine
