#include "toolkit/utilities/ProcessUtility.h"
#include "runtime/Exception.h"

using namespace Qz;
using namespace Qz::Core;
using testing::ElementsAre;

namespace {

struct Outcome {
    std::vector<ProcessStatus> statuses; // without consecutive duplicates
    int32_t lastCode = -1;
    std::vector<std::string> errors;
    std::string failure;
};

Outcome RunShell(const char* script, bool cancels = false, TimeSpan timeout = ProcessUtility::DefaultTimeout) {
    Outcome run;
    auto report = [&](ProcessStatus status, int32_t exitCode) {
        if (run.statuses.empty() || run.statuses.back() != status) run.statuses.push_back(status);
        run.lastCode = exitCode;
        if (status != ProcessStatus::Running) throw Exception("this exception is ignored");
        return cancels;
    };
    try {
        ProcessUtility::RunProcess(
            "/bin/sh", {"-c", script}, report, [&run](const std::vector<std::string>& errors) { run.errors = errors; },
            timeout);
    } catch (const Exception& failure) {
        run.failure = failure.Message();
    }
    return run;
}

TEST(ProcessUtility, CollectsErrorsAndWarnings) {
    testing::internal::CaptureStdout();
    const Outcome run = RunShell("echo fine; echo; echo 'a WARNING'; printf 'bad\\nworse' >&2; exit 3");
    const std::string console = testing::internal::GetCapturedStdout();
    EXPECT_THAT(run.errors, testing::UnorderedElementsAre("a WARNING", "bad", "worse"));
    EXPECT_NE(console.find("fine\n"), std::string::npos);
    EXPECT_EQ(console.find("WARNING"), std::string::npos);
    EXPECT_EQ(run.statuses.back(), ProcessStatus::Complete);
    EXPECT_EQ(run.lastCode, 3);
    EXPECT_TRUE(run.failure.starts_with("Error executing /bin/sh -c echo fine;")) << run.failure;

    // Arguments are passed to the program unchanged.
    testing::internal::CaptureStdout();
    ProcessUtility::RunProcess("printf", {"%s\n", "a 'b' $HOME; c"});
    EXPECT_NE(testing::internal::GetCapturedStdout().find("a 'b' $HOME; c\n"), std::string::npos);
}

TEST(ProcessUtility, StopsCancelledAndSilentProcesses) {
    testing::internal::CaptureStdout();
    const Outcome cancelled = RunShell("exec sleep 100", true);
    EXPECT_THAT(cancelled.statuses, ElementsAre(ProcessStatus::Running, ProcessStatus::Canceled));
    EXPECT_EQ(cancelled.failure, "/bin/sh -c exec sleep 100 was canceled.");
    const Outcome silent = RunShell("exec sleep 100", false, TimeSpan::FromMilliseconds(1));
    EXPECT_EQ(silent.statuses.back(), ProcessStatus::TimedOut);
    EXPECT_EQ(silent.lastCode, 1);
    EXPECT_EQ(silent.failure, "/bin/sh -c exec sleep 100 was unresponsive for too long.");

    ProcessStatus status = ProcessStatus::Running;
    EXPECT_THROW(ProcessUtility::RunProcess("/no/such/program", {},
                                            [&status](ProcessStatus reported, int32_t) {
                                                status = reported;
                                                return false;
                                            }),
                 IOException);
    EXPECT_EQ(status, ProcessStatus::FailedToStart);
    testing::internal::GetCapturedStdout();
}

} // namespace
