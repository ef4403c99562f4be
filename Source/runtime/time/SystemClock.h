#pragma once
// The clock of the operating system.
//
//     SystemClock clock;      // one per process
//
// Elapsed() includes the time during which the device is suspended. Timers run on the clock's own thread. That thread
// is started with the first timer, because servers don't need it.
#include "runtime/time/Clock.h"
#include "runtime/time/TimerQueue.h"

#include <atomic>
#include <mutex>
#include <thread>

namespace Qz {

class SystemClock final : public IClock {
public:
    SystemClock();
    ~SystemClock() override;

    DateTime UtcNow() const override { return Now(); }
    TimeSpan Elapsed() const override;
    Timer CallAt(TimeSpan when, std::function<void()> call) override;

    // Like UtcNow(), but for code that only records timestamps and therefore needs no IClock.
    static DateTime Now();

private:
    void SetAlarm();
    void RunTimers();

    TimerQueue _timers;
    std::mutex _alarmMutex;
    const int _alarm; // file descriptor of a kernel timer that becomes readable when the next call is due
    std::atomic<bool> _stopping = false;
    std::thread _thread;
};

} // namespace Qz
