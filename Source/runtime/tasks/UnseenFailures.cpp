#include "runtime/tasks/UnseenFailures.h"

#include "runtime/Exception.h"

#include <cstdio>
#include <mutex>

namespace Qz {

namespace {

std::mutex sMutex;

std::function<void(const std::exception_ptr&)>& Handler() {
    // Never destroyed, because tasks may fail until the process ends.
    static auto& sHandler = *new std::function<void(const std::exception_ptr&)>;
    return sHandler;
}

} // namespace

void SetUnseenFailureHandler(std::function<void(const std::exception_ptr&)> handler) {
    std::lock_guard lock(sMutex);
    std::swap(Handler(), handler);
}

void ReportUnseenFailure(const std::exception_ptr& failure) noexcept {
    std::unique_lock lock(sMutex);
    const auto handler = Handler();
    lock.unlock();
    if (handler) return handler(failure);
    std::fprintf(stderr, "A task failed and nothing handled it: %s\n", MessageOf(failure).c_str());
}

} // namespace Qz
