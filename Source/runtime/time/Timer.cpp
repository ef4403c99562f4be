#include "runtime/time/Timer.h"

#include <atomic>
#include <utility>

namespace Qz {

struct Timer::Call {
    std::atomic<bool> isDone = false;
    std::function<void()> call;
};

Timer::Timer(std::function<void()> call) : _call(std::make_shared<Call>()) { _call->call = std::move(call); }

bool Timer::Cancel() const {
    if (!_call || _call->isDone.exchange(true)) return false;
    _call->call = nullptr;
    return true;
}

bool Timer::RunNow() const {
    if (!_call || _call->isDone.exchange(true)) return false;
    std::exchange(_call->call, nullptr)(); // may destroy this Timer
    return true;
}

} // namespace Qz
