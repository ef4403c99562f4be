#pragma once
// A call that a clock is to make, and the queue in which clocks keep such calls.
//
//     if (timer.Cancel()) …                  // false: the call was made before
//     timer.RunNow();                        // makes it here and now, unless it was made before
//
// A Timer stays valid when its clock is gone. Calls that are never made are destroyed with the clock.
#include "runtime/time/TimeSpan.h"

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

namespace Qz {

class Timer {
public:
    Timer() = default;
    explicit Timer(std::function<void()> call);

    bool Cancel() const;
    bool RunNow() const;

private:
    struct Call;
    std::shared_ptr<Call> _call;
};

// Safe to use from any thread.
class TimerQueue {
public:
    Timer Add(TimeSpan when, std::function<void()> call);
    std::optional<TimeSpan> NextDue() const;
    bool RunNext(TimeSpan now); // the earliest that is due; of several the one added first. False if none is
    void Clear();

private:
    mutable std::mutex _mutex;
    std::multimap<TimeSpan, Timer> _timers;
};

} // namespace Qz
