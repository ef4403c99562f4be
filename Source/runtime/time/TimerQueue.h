#pragma once
// The calls that a clock has yet to make. Safe to use from any thread.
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
    bool RunNext(TimeSpan now); // makes the earliest call that is due; false if none is
    void Clear();

private:
    mutable std::mutex _mutex;
    std::multimap<TimeSpan, Timer> _timers;
};

} // namespace Qz
