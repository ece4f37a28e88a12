#pragma once

#include <filesystem>
#include <map>

namespace engine {

/// New files for a folder that take the place of others all together. The old ones wait until somebody says that the
/// new ones are good, and otherwise come back: a program that was ended in between brings them back at its next start.
class Replacement {
public:
    /// Undoes an earlier one that nobody has kept. This, Add, AddFolder and Apply throw std::system_error when they
    /// fail.
    explicit Replacement(const std::filesystem::path& folder);
    Replacement(const Replacement&) = delete;
    /// Undoes it unless Apply has come to its end.
    ~Replacement();

    /// Where to write the file that shall come to that place in the folder. Fails for a place outside.
    std::filesystem::path Add(const std::filesystem::path& relative);
    void AddFolder(const std::filesystem::path& relative);
    void Apply();

    /// Lets go of the old files.
    static void Keep(const std::filesystem::path& folder);
    /// Brings back the old files if they still wait. False, after an error line, when it has to be tried again.
    static bool Undo(const std::filesystem::path& folder);

private:
    std::filesystem::path PlaceOf(const std::filesystem::path& relative) const;
    void NeedFolder(const std::filesystem::path& place);
    /// Where the new file for the place waits.
    std::filesystem::path& Put(const std::filesystem::path& place);

    const std::filesystem::path mFolder;
    /// By their places: a folder comes before what is inside of it.
    std::map<std::filesystem::path, std::filesystem::path> mFiles;
    int mCount = 0;
    bool mIsApplied = false;
};

}  // namespace engine
