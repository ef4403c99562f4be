#pragma once
// The pending calls of a clock. Thread-safe.
//
//     Timer timer = _timers.Add(when, call);
//     while (_timers.RunNext(Elapsed())) {}
#include "runtime/time/TimeSpan.h"
#include "runtime/time/Timer.h"

#include <map>
#include <mutex>
#include <optional>

namespace Qz {

class TimerQueue {
public:
    Timer Add(TimeSpan when, std::function<void()> call);
    std::optional<TimeSpan> NextDue() const;
    bool RunNext(TimeSpan now); // makes the earliest call that is due; returns false if there is none
    void Clear();

private:
    mutable std::mutex _mutex;
    std::multimap<TimeSpan, Timer> _timers;
};

} // namespace Qz
