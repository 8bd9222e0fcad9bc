/*
 * Tries out Files on the real disk: whole-file writes and reads, deletion, setting files aside and
 * the claim on the data folder. Paths handed to Files are relative to Files::DataFolder(); where a
 * test looks past Files, with stat or a directory iterator, it joins the two itself. Several tests
 * use the same "files" folder, and some count its entries, so leftovers there would change their
 * results.
 */
#include "platform/system/Files.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>

namespace ombrik {
namespace {

mode_t AccessOf(const Files::Path& file) {
    struct stat status {};
    stat((Files::DataFolder() / file).c_str(), &status);
    // Keeps the nine permission bits; the same field also holds the file's type.
    return status.st_mode & 0777;
}

TEST(FilesTest, ReplacesWholeFilesAndLeavesNothingElseBehind) {
    EXPECT_EQ(Files::Read("files/deep/save.data"), std::nullopt);
    // The length, 3 + 1 + 4, is given because the text would otherwise end at its zero character.
    const std::string old("old\0text", 8);
    Files::Write("files/deep/save.data", old);
    EXPECT_EQ(Files::Read("files/deep/save.data"), old);

    const std::string large(100000, 'x');
    // Replaces a file that had the default access, so the new file must not inherit its
    // permissions.
    Files::Write("files/deep/save.data", large, FileAccess::OwnerOnly);
    EXPECT_EQ(Files::Read("files/deep/save.data"), large);
    EXPECT_EQ(AccessOf("files/deep/save.data"), 0600u);

    EXPECT_FALSE(Files::Create("files/deep/save.data", "newer"));
    EXPECT_TRUE(Files::Create("files/deep/another", ""));
    EXPECT_EQ(Files::Read("files/deep/another"), "");
    const Files::Path folder = Files::DataFolder() / "files/deep";
    EXPECT_THAT(Files::List("files/deep"), testing::ElementsAre(folder / "another", folder / "save.data"));
    // Counts what is really on disk, so a temporary file would show even if List left it out.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2);
}

TEST(FilesTest, DeletesAndToleratesWhatIsMissing) {
    Files::Write("files/a/b", "");
    EXPECT_TRUE(Files::Delete("files/a/b"));
    EXPECT_FALSE(Files::Delete("files/a/b"));
    EXPECT_TRUE(Files::Exists("files/a"));
    // "files" still holds the folder "a" here, so this deletes with contents.
    EXPECT_TRUE(Files::DeleteFolder("files"));
    EXPECT_FALSE(Files::DeleteFolder("files"));
    EXPECT_THAT(Files::List("files"), testing::IsEmpty());
}

TEST(FilesTest, SetsDamagedFilesAsideWithoutLosingAnEarlierOne) {
    // Both rounds set aside the same name. The second must get another name than
    // save.damaged-1.json, or it would overwrite "first".
    for (const std::string content : {"first", "second"}) {
        Files::Write("files/save.json", content);
        EXPECT_EQ(Files::Read(Files::SetAside("files/save.json")), content);
    }
    EXPECT_EQ(Files::Read("files/save.damaged-1.json"), "first");
    EXPECT_FALSE(Files::Exists("files/save.json"));
}

TEST(FilesTest, OneGameClaimsTheDataFolderAndClearsItUp) {
    Files::Write("saves/state.json", "{}");
    // Looks like a write that was cut short. Claiming removes it by its name and keeps the
    // finished file beside it.
    const Files::Path halfWritten = Files::DataFolder() / "saves/state.json.AbCdEf.ombrik-new";
    std::ofstream(halfWritten) << "{";
    Files::ClaimDataFolder();
    EXPECT_FALSE(std::filesystem::exists(halfWritten));
    EXPECT_EQ(Files::Read("saves/state.json"), "{}");
    // The first claim still holds, so a second one fails even within the same process.
    EXPECT_THROW(Files::ClaimDataFolder(), FileError);
}

TEST(FilesTest, ErrorsNameTheFileAndTheReason) {
    Files::MakeFolder("files/folder");
    const auto messageOf = [](const auto& action) -> std::string {
        try {
            action();
        } catch (const FileError& error) {
            return error.what();
        }
        return "no error";
    };
    using testing::AllOf;
    using testing::HasSubstr;
    EXPECT_THAT(messageOf([] { Files::Read("files/folder"); }),
                AllOf(HasSubstr("files/folder"), HasSubstr("directory")));
    EXPECT_THAT(messageOf([] { Files::Write("files/folder", "x"); }),
                AllOf(HasSubstr("files/folder"), HasSubstr("directory")));
    // The refused write must not leave a temporary file next to "folder".
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(Files::DataFolder() / "files"), {}), 1);
}

}  // namespace
}  // namespace ombrik
