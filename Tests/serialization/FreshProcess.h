#pragma once
// Runs one test of this program in a new process, as in a player's next session. A process that has stored data already
// knows its types, but the next session only has the lists of types and the recorded versions.
//
//     TEST(Players, SurviveAnUpdate) { EXPECT_EQ(AskFreshProcess("Players.DISABLED_AreRead", Store(player)), "Ann, 5"); }
//     TEST(Players, DISABLED_AreRead) {
//         AnswerParent([](const std::string& text) { return Describe(Load(text)); });
//     }
//
// In the new process, IsNextBuild() is true: types can use this to describe themselves as after a change.
#include "runtime/io/Files.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <unistd.h>

namespace Qz::Serialization {

inline constexpr const char* cExchange = "QZ_FRESH_PROCESS"; // names the file for the question and the answer

inline bool IsNextBuild() { return std::getenv(cExchange) != nullptr; }

inline std::string AskFreshProcess(const std::string& test, const std::string& question) {
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("FreshProcess" + std::to_string(::getpid()));
    std::ofstream(file) << question;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    // This may run in a shard of all tests, but the other process has to run its one test.
    const std::string command = "env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX " + std::string(cExchange) + "='" +
                                file.string() + "' '" + program +
                                "' --gtest_also_run_disabled_tests --gtest_brief=1 --gtest_filter=" + test;
    EXPECT_EQ(std::system(command.c_str()), 0);
    std::string answer = ReadTextFile(file.string());
    std::filesystem::remove(file);
    return answer;
}

inline void AnswerParent(const std::function<std::string(const std::string& question)>& answer) {
    const char* const file = std::getenv(cExchange);
    if (!file) GTEST_SKIP() << "runs in a process of its own";
    const std::string text = answer(ReadTextFile(file));
    std::ofstream(file) << text;
}

} // namespace Qz::Serialization
