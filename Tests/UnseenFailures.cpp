// Part of every layer's test program: if a task fails and nobody looks at the failure, the running test fails. A test
// that provokes such a failure sets a handler of its own.
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz {
namespace {

struct FailureWatch final : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        SetUnseenFailureHandler([](const std::exception_ptr& failure) {
            ADD_FAILURE() << "A task failed and nothing handled it: " << MessageOf(failure);
        });
    }
    void OnTestProgramEnd(const testing::UnitTest&) override { SetUnseenFailureHandler(nullptr); }
};

[[maybe_unused]] const bool sIsWatching = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new FailureWatch);
    return true;
}();

} // namespace
} // namespace Qz
