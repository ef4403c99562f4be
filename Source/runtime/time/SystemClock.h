#pragma once
// The machine's own time.
//
//     SystemClock clock;      // one for the process
//
// Elapsed() also counts the time that the machine sleeps, so a phone in its player's pocket doesn't stop the clock.
// Timers run on the clock's own thread, which only starts with the first timer: a server doesn't need that thread.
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

    // The same as UtcNow(), for code that only writes down when something happened and needs no clock for it.
    static DateTime Now();

private:
    void SetAlarm();
    void RunTimers();

    TimerQueue _timers;
    std::mutex _alarmMutex;
    const int _alarm; // the file descriptor of a kernel timer, which becomes readable when the next call is due
    std::atomic<bool> _stopping = false;
    std::thread _thread;
};

} // namespace Qz
