#include "engine/device/Device.h"

#include "engine/TestWorld.h"
#include "engine/device/KeptFiles.h"
#include "engine/device/Preferences.h"
#include "runtime/io/Files.h"

#include <sys/stat.h>

namespace Qz::Engine::Testing {
namespace {

TEST(FilesTest, WriteFileWholeLeavesNoPartialFiles) {
    const TestFolder folder;
    const std::string path = folder.path + "deep/state.bin";
    WriteFileWhole(path, "old");
    WriteFileWhole(path, "new", FileAccess::OwnerOnly);
    EXPECT_EQ(ReadTextFile(path), "new");
    struct stat status {};
    ASSERT_EQ(::stat(path.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    std::filesystem::create_directory(folder.path + "taken");
    EXPECT_THROW(WriteFileWhole(folder.path + "taken", "x"), IOException);
    EXPECT_THROW(WriteFileWhole(path + "/below", "x"), IOException);
    size_t files = 0; // counts state.bin and any temporary files that were left behind
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.path)) files += file.is_regular_file();
    EXPECT_EQ(files, 1u);
}

TEST(FilesTest, FinishWritingCompletesInterruptedChanges) {
    const TestFolder folder;
    const std::string journal = "changes.json";
    const auto texts = [&] { return ReadTextFile(folder.path + "a") + ReadTextFile(folder.path + "b"); };
    WriteFilesTogether(folder.path, {{"a", "old "}, {"b", "old"}});
    WriteFileWhole(folder.path + "a", "new "); // as if the program had been killed before it wrote b
    WriteFileWhole(folder.path + journal, R"({"a": "new ", "b": "new"})");
    for (int32_t starts = 0; starts < 2; ++starts) {
        FinishWriting(folder.path);
        EXPECT_EQ(texts(), "new new");
    }
    WriteFileWhole(folder.path + journal, R"({"a": "newest", "b": "newest"})");
    WriteFilesTogether(folder.path, {{"b", "last"}});
    EXPECT_EQ(texts(), "newestlast") << "the interrupted change must be completed before the new one";
    WriteFileWhole(folder.path + journal, R"({"a": )");
    FinishWriting(folder.path);
    EXPECT_EQ(texts(), "newestlast");
    EXPECT_FALSE(FileExists(folder.path + journal));
    std::filesystem::create_directory(folder.path + "b_"); // a folder with the file's name prevents writing the file
    WriteFilesTogether(folder.path, {{"a", "next "}, {"b_", "next"}});
    std::filesystem::remove(folder.path + "b_");
    FinishWriting(folder.path);
    EXPECT_EQ(ReadTextFile(folder.path + "b_"), "next")
        << "both files must change, even if one couldn't be written at first";
}

TEST(FilesTest, UnreadableFilesArentTreatedAsMissing) {
    const TestFolder folder;
    const std::string path = folder.path + "state.json";
    EXPECT_FALSE(ReadIfThere(path));
    std::filesystem::create_symlink(path, path); // a link to itself can't be read, but isn't missing either
    EXPECT_THROW(ReadIfThere(path), IOException);
    EXPECT_FALSE(ReadObject(path));
    EXPECT_FALSE(ReadIfThere(path)) << "ReadObject must rename the unreadable file";
}

TEST(FilesTest, JoinBelowRejectsUnsafePaths) {
    EXPECT_EQ(JoinBelow("/cache", "a/./b.bin"), "/cache/a/b.bin");
    EXPECT_EQ(JoinBelow("/cache/", "..hidden"), "/cache/..hidden");
    using namespace std::string_view_literals;
    for (const std::string_view path :
         {""sv, "."sv, "a/"sv, ".."sv, "../x"sv, "a/../../x"sv, "a/../b"sv, "/etc/passwd"sv, "a\0b"sv})
        EXPECT_THROW(JoinBelow("/cache", path), ArgumentException) << path;
}

class PreferencesTest : public testing::Test, protected TestWorld {
protected:
    Ref<Preferences> Open() { return New<Preferences>(path, clock, world.MainThread, FileAccess::OwnerOnly); }
    TestFolder folder;
    std::string path = folder.path + "preferences.json";
};

TEST_F(PreferencesTest, AreSavedASecondAfterAChange) {
    const Ref<Preferences> preferences = Open();
    preferences->SetInt("a.b", 3);
    preferences->SetFloat("volume", 0.7f);
    Play(0.5);
    preferences->SetText("name", "Ann");
    EXPECT_FALSE(FileExists(path));
    Play(0.52);
    const Ref<Preferences> later = Open();
    EXPECT_EQ(later->GetInt("a.b"), 3);
    EXPECT_EQ(later->GetFloat("volume"), 0.7f);
    EXPECT_EQ(later->GetText("name"), "Ann");
    EXPECT_EQ(later->GetInt("name", -1), -1);
    EXPECT_EQ(later->GetText("missing", "none"), "none");
}

TEST_F(PreferencesTest, AreSavedOnDestructionAndResetIfTheFileIsBroken) {
    Open()->SetInt("level", 5);
    EXPECT_EQ(Open()->GetInt("level"), 5);
    Open()->DeleteAll();
    EXPECT_FALSE(Open()->Has("level"));
    folder.Write("preferences.json", "{\"level\": ");
    Open()->SetInt("level", 6);
    EXPECT_EQ(Open()->GetInt("level"), 6);
    std::vector<std::string> kept;
    for (const auto& file : std::filesystem::directory_iterator(folder.path))
        if (file.path() != path) kept.push_back(ReadTextFile(file.path()));
    EXPECT_EQ(kept, std::vector<std::string>{"{\"level\": "});
}

TEST_F(PreferencesTest, DontOverwriteAnUnreadableFile) {
    const std::string name(240, 'p'); // so long that the unreadable file can't be renamed
    path = folder.path + name;
    std::filesystem::create_symlink(path, path);
    const Ref<Preferences> preferences = Open();
    preferences->SetText("account", "a new guest");
    preferences->SetInt("level", 5);
    EXPECT_FALSE(preferences->Save());
    std::filesystem::remove(path);
    folder.Write(name, R"({"account": "Ann"})"); // the file can be read again
    EXPECT_TRUE(preferences->Save());
    EXPECT_EQ(Open()->GetText("account"), "Ann");
    EXPECT_EQ(Open()->GetInt("level"), 5);
}

TEST(DeviceTest, PropertiesAreDetectedAndCanBeOverridden) {
    Device device = Device::ThisOne();
    EXPECT_FALSE(device.Model.empty() || device.System.empty() || device.Language.empty());
    EXPECT_GT(device.MemoryMegabytes, 100);
    device.Network = Reachability::CarrierData;
    EXPECT_EQ(device.GetReachability(), Reachability::CarrierData);
}

} // namespace
} // namespace Qz::Engine::Testing
