// Fails the current test if a task fails and nothing observes the failure. Linked into every layer's test program. A
// test that provokes such a failure must set its own handler.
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
