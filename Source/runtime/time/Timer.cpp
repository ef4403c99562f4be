#include "runtime/time/Timer.h"

#include <atomic>
#include <utility>

namespace Qz {

struct Timer::Call {
    std::atomic<bool> taken = false;
    std::function<void()> call;
};

Timer::Timer(std::function<void()> call) : _call(std::make_shared<Call>()) { _call->call = std::move(call); }

bool Timer::Cancel() const {
    if (!_call || _call->taken.exchange(true)) return false;
    _call->call = nullptr;
    return true;
}

bool Timer::RunNow() const {
    if (!_call || _call->taken.exchange(true)) return false;
    std::exchange(_call->call, nullptr)(); // may destroy this Timer
    return true;
}

Timer TimerQueue::Add(TimeSpan when, std::function<void()> call) {
    Timer timer(std::move(call));
    std::lock_guard lock(_mutex);
    _timers.emplace(when, timer);
    return timer;
}

std::optional<TimeSpan> TimerQueue::NextDue() const {
    std::lock_guard lock(_mutex);
    return _timers.empty() ? std::nullopt : std::optional(_timers.begin()->first);
}

bool TimerQueue::RunNext(TimeSpan now) {
    std::unique_lock lock(_mutex);
    if (_timers.empty() || _timers.begin()->first > now) return false;
    const auto next = _timers.extract(_timers.begin());
    lock.unlock();
    next.mapped().RunNow();
    return true;
}

void TimerQueue::Clear() {
    for (;;) {
        std::unique_lock lock(_mutex);
        const auto timers = std::exchange(_timers, {});
        lock.unlock();
        if (timers.empty()) return;
        // What a call holds may add timers while it is destroyed: look again.
        for (const auto& [when, timer] : timers) timer.Cancel();
    }
}

} // namespace Qz
