/*
 * Checks that new files and folders enter a folder as a whole or not at all. The fixture describes
 * a folder as a map from relative names to texts, writes such a map through a Replacement and
 * reads the disk back into another one to compare. Undo has to bring back the old contents until
 * Keep has been called; from then on the new ones stay.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <map>
#include <string>

#include "engine/base/Files.h"
#include "engine/base/Replacement.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

class Replacements : public testing::Test {
protected:
    using Tree = std::map<std::string, std::string>;

    void SetUp() override { fs::remove_all(folder); }
    void TearDown() override { fs::remove_all(folder); }

    /// All files; folders end with a separator.
    Tree Content() const {
        Tree tree;
        // A bare lookup is enough for a folder, as it inserts the name with an empty text.
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            const std::string name = entry.path().lexically_relative(folder);
            if (entry.is_directory())
                tree[name + "/"];
            else
                tree[name] = ReadFile(entry.path()).value_or("unreadable");
        }
        return tree;
    }
    void Write(Replacement& files, const Tree& tree) const {
        for (const auto& [name, text] : tree) {
            if (name.ends_with('/'))
                files.AddFolder(name);
            else
                WriteFile(files.Add(name), text);
        }
    }

    const fs::path folder = fs::temp_directory_path() / ("client-replacements-" + std::to_string(getpid()));
    // Between the two trees `b` turns from a folder into a file and `d` from a file into a folder.
    const Tree before{{"a", "old"}, {"b/", ""}, {"b/c", "old"}, {"d", "file"}, {"e/", ""}, {"e/f", "kept"}};
    const Tree after{{"a", "new"},     {"b", "file"}, {"d/", ""},    {"d/g/", ""},
                     {"d/g/h", "new"}, {"e/", ""},    {"e/i", "new"}};
};

TEST_F(Replacements, StayOnceTheyAreKept) {
    for (const bool isKept : {false, true}) {
        for (const auto& [name, text] : before)
            if (!name.ends_with('/')) WriteFile(folder / name, text);
        {
            // The inner block ends this object's life before Keep or Undo turn to the folder.
            Replacement files(folder);
            Write(files, after);
            files.Apply();
        }
        if (isKept) Replacement::Keep(folder);
        EXPECT_TRUE(Replacement::Undo(folder));
        Tree expected = isKept ? after : before;
        // The new tree does not name `e/f`, so it has to outlive both outcomes.
        expected["e/f"] = "kept";
        EXPECT_EQ(Content(), expected);
    }
}

TEST_F(Replacements, LeaveNothingWhenOneCannotCome) {
    WriteFile(folder / "a", "old");
    Replacement(folder).Add("b");
    // `taken` cannot be both a file and the folder above `taken/by/b`, so even the harmless `a`
    // must keep its old text.
    EXPECT_THROW(
        {
            Replacement files(folder);
            Write(files, {{"a", "new"}, {"taken", "file"}, {"taken/by/b", "new"}, {"z/y", "new"}});
            files.Apply();
        },
        std::system_error);
    EXPECT_EQ(Content(), (Tree{{"a", "old"}}));
    for (const char* outside : {"../b", ".unpacking/list", "/b"})
        EXPECT_THROW(Replacement(folder).Add(outside), std::system_error) << outside;
}

TEST_F(Replacements, SayWhenNobodyKnowsWhatTheyReplaced) {
    // Lengths are given because a plain C string would end at its first zero byte.
    for (const std::string& damaged : {std::string(9, '\0'), std::string("=a\0=", 4), std::string("=a\0", 3),
                                       std::string("=a\0\0end", 7), std::string()}) {
        WriteFile(folder / ".unpacking/list", damaged);
        EXPECT_FALSE(Replacement::Undo(folder));
    }
}

}  // namespace
