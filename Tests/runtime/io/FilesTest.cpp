#include "runtime/io/Files.h"
#include "runtime/Exception.h"

#include <filesystem>

using namespace Qz;

TEST(Files, AreReadCompletelyOrThrow) {
    const std::string program = "/proc/self/exe";
    EXPECT_EQ(ReadBinaryFile(program).size(), std::filesystem::file_size(program));
    EXPECT_TRUE(FileExists(program));
    EXPECT_FALSE(FileExists(program + '\0' + ".svg"));
    const std::string facts = ReadTextFile("/proc/self/smaps"); // the system reports a size of 0 for this file
    EXPECT_GT(facts.size(), 4096u);
    EXPECT_TRUE(facts.ends_with('\n'));
    for (const char* path : {"/proc", "/proc/nothing"}) EXPECT_THROW(ReadTextFile(path), IOException) << path;
}
