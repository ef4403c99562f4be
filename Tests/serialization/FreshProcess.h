#pragma once
// Runs a single test of this program in a new process, to simulate the player's next session. A process that has
// written data already knows the types in it. The next session only knows the listed types and the recorded versions.
//
//     TEST(Players, SurviveAnUpdate) { EXPECT_EQ(AskFreshProcess("Players.DISABLED_AreRead", Store(player)), "Ann, 5"); }
//     TEST(Players, DISABLED_AreRead) {
//         AnswerParent([](const std::string& text) { return Describe(Load(text)); });
//     }
//
// IsNextBuild() returns true in the new process. Types can use it to describe themselves as after an update.
#include "runtime/io/Files.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <unistd.h>

namespace Qz::Serialization {

// Name of the environment variable with the path of the file for the question and the answer.
inline constexpr const char* cFileVariable = "QZ_FRESH_PROCESS";

inline bool IsNextBuild() { return std::getenv(cFileVariable) != nullptr; }

inline std::string AskFreshProcess(const std::string& test, const std::string& question) {
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("FreshProcess" + std::to_string(::getpid()));
    std::ofstream(file) << question;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    // Unsets the variables for sharding, because the new process might otherwise skip its only test.
    const std::string command = "env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX " + std::string(cFileVariable) + "='" +
                                file.string() + "' '" + program +
                                "' --gtest_also_run_disabled_tests --gtest_brief=1 --gtest_filter=" + test;
    EXPECT_EQ(std::system(command.c_str()), 0);
    std::string answer = ReadTextFile(file.string());
    std::filesystem::remove(file);
    return answer;
}

inline void AnswerParent(const std::function<std::string(const std::string& question)>& answer) {
    const char* const file = std::getenv(cFileVariable);
    if (!file) GTEST_SKIP() << "AskFreshProcess() must start this test";
    const std::string text = answer(ReadTextFile(file));
    std::ofstream(file) << text;
}

} // namespace Qz::Serialization
