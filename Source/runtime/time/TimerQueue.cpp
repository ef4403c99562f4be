#include "runtime/time/TimerQueue.h"

#include <utility>

namespace Qz {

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
        // The destructors of the calls' captured variables may add timers, so the loop checks again.
        for (const auto& [when, timer] : timers) timer.Cancel();
    }
}

} // namespace Qz
