/*
 * Builds small zip archives with libzip, unpacks them over a temporary folder and checks that the
 * folder takes either the whole archive or nothing of it. Unpacking has two stages: Archive writes
 * its entries into a Replacement, and Apply then puts them in the place of the old files. Unpack
 * turns a failure into its text, so a test compares that text and then looks at what the folder
 * holds.
 */
#include <gmock/gmock.h>
#include <unistd.h>
#include <zip.h>

#include <filesystem>

#include "engine/asset/Archive.h"
#include "engine/base/Files.h"
#include "engine/base/Replacement.h"

using namespace engine;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

class Archives : public testing::Test {
protected:
    void SetUp() override {
        fs::remove_all(folder);
        fs::create_directories(folder / "out");
    }
    void TearDown() override { fs::remove_all(folder); }

    struct Entry {
        std::string name, text;
        bool isLink = false;
    };
    fs::path Make(const std::vector<Entry>& entries) {
        const fs::path file = folder / "a.zip";
        zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const Entry& entry : entries) {
            // The last argument 0 leaves the text with the caller: libzip keeps a pointer to it
            // and reads it in zip_close, so the entries must live until then.
            zip_source_t* source = zip_source_buffer(archive, entry.text.data(), entry.text.size(), 0);
            const auto index = static_cast<zip_uint64_t>(zip_file_add(archive, entry.name.c_str(), source, 0));
            // Stored entries keep their text readable in the archive, which DamageIsFound needs to
            // find the run of x.
            zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
            // Unix keeps the file mode in the upper 16 bits; 0120000 marks a symbolic link, whose
            // target is the text of the entry.
            if (entry.isLink) zip_file_set_external_attributes(archive, index, 0, ZIP_OPSYS_UNIX, 0120777u << 16);
        }
        zip_close(archive);
        return file;
    }
    /// The error, or nothing.
    std::string Unpack(const fs::path& file, bool isCancelled = false) {
        done = 0;
        const std::atomic<bool> cancelled = isCancelled;
        try {
            Replacement files(folder / "out");
            Archive(file).UnpackTo(files, done, cancelled);
            files.Apply();
            Replacement::Keep(folder / "out");
            return {};
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    }

    const fs::path folder = fs::temp_directory_path() / ("client-archives-" + std::to_string(getpid()));
    std::atomic<int> done = 0;
};

TEST_F(Archives, EntriesReplaceFilesWhenAllAreWritten) {
    WriteFile(folder / "out/a/b.txt", "old");
    const auto file = Make({{"first", "1"}, {"a\\b.txt", "new"}, {"c/", ""}, {"c/d/../e.txt", ""}});
    EXPECT_EQ(Unpack(file, true), "cancelled");
    EXPECT_EQ(ReadFile(folder / "out/a/b.txt"), "old");
    EXPECT_EQ(Unpack(file), "");
    EXPECT_EQ(done, 4);
    EXPECT_EQ(ReadFile(folder / "out/a/b.txt"), "new");
    EXPECT_EQ(ReadFile(folder / "out/c/e.txt"), "");
    EXPECT_FALSE(fs::exists(folder / "out/.unpacking"));
}

TEST_F(Archives, AllStaysOldWhenOneEntryCannotCome) {
    WriteFile(folder / "out/first", "old");
    // The name taken would have to be a file and a folder at once.
    EXPECT_NE(Unpack(Make({{"first", "new"}, {"taken", "x"}, {"taken/by/a", "folder"}})), "");
    EXPECT_EQ(ReadFile(folder / "out/first"), "old");
}

TEST_F(Archives, AFileMayBecomeAFolderAndAFolderAFile) {
    // The second round starts from what the first one left, so a, b and e change their kind in
    // both directions.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Unpack(Make({{"a", "file"}, {"b/", ""}, {"b/c/d", "x"}, {"e", "file"}})), "");
        EXPECT_EQ(ReadFile(folder / "out/a"), "file");
        EXPECT_EQ(Unpack(Make({{"a/", ""}, {"a/c", "y"}, {"b", "file"}, {"e/f/g", "z"}})), "");
        EXPECT_EQ(ReadFile(folder / "out/a/c"), "y");
        EXPECT_EQ(ReadFile(folder / "out/b"), "file");
        EXPECT_EQ(ReadFile(folder / "out/e/f/g"), "z");
    }
}

TEST_F(Archives, NothingLeavesTheFolderAndNothingHalfStays) {
    // The link leads from out to its parent, so up/evil would be written as evil beside out.
    fs::create_symlink("..", folder / "out/up");
    const struct {
        Entry entry;
        const char* failure;
    } cases[] = {
        {{"good/..", "x"}, "rename"},
        {{"../evil", "x"}, "leads out"},
        {{"a/../../evil", "x"}, "leads out"},
        {{"..\\evil", "x"}, "leads out"},
        {{(folder / "evil").string(), "x"}, "leads out"},
        {{"up/evil", "x"}, "leads out"},
        {{"link", "..", true}, "no file"},
    };
    for (const auto& [entry, failure] : cases) {
        EXPECT_THAT(Unpack(Make({{"good", "y"}, entry})), HasSubstr(failure)) << entry.name;
        EXPECT_FALSE(fs::exists(folder / "evil"));
        // The entry good comes first and is sound, yet it must not stay when the one behind it
        // fails.
        EXPECT_FALSE(fs::exists(folder / "out/good"));
    }
}

TEST_F(Archives, DamageIsFound) {
    const auto file = Make({{"good", "yyyy"}, {"bad", std::string(100, 'x')}});
    std::string bytes = *ReadFile(file);
    // The length stays the same, so nothing but the content tells of the damage.
    bytes[bytes.find("xxxx") + 10] = 'y';
    WriteFile(file, bytes);
    EXPECT_THAT(Unpack(file), HasSubstr("damaged at bad"));
    EXPECT_FALSE(fs::exists(folder / "out/good"));
    // The two entries take at least 30 + 4 + 4 and 30 + 3 + 100 bytes, 171 together, so a cut at
    // 150 loses the list of entries at the end.
    WriteFile(file, bytes.substr(0, 150));
    EXPECT_THAT(Unpack(file), HasSubstr("cannot be opened"));
}

}  // namespace
