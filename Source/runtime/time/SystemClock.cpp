#include "runtime/time/SystemClock.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <cstring>
#include <ctime>
#include <sys/timerfd.h>
#include <unistd.h>

namespace Qz {

namespace {

constexpr int64_t cNanosecondsPerTick = 100;

TimeSpan Read(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return TimeSpan{time.tv_sec * TimeSpan::cTicksPerSecond + time.tv_nsec / cNanosecondsPerTick};
}

} // namespace

SystemClock::SystemClock() : _alarm(timerfd_create(CLOCK_BOOTTIME, TFD_CLOEXEC)) {
    if (_alarm < 0) throw IOException(std::string("The system gave no timer: ") + std::strerror(errno));
}

SystemClock::~SystemClock() {
    _stopping = true;
    SetAlarm();
    if (_thread.joinable()) _thread.join();
    _timers.Clear();
    close(_alarm);
}

DateTime SystemClock::Now() { return DateTime::UnixEpoch + Read(CLOCK_REALTIME); }

TimeSpan SystemClock::Elapsed() const { return Read(CLOCK_BOOTTIME); }

Timer SystemClock::CallAt(TimeSpan when, std::function<void()> call) {
    Timer timer = _timers.Add(when, std::move(call));
    SetAlarm();
    std::lock_guard lock(_alarmMutex);
    if (!_thread.joinable()) _thread = std::thread([this] { RunTimers(); });
    return timer;
}

void SystemClock::SetAlarm() {
    std::lock_guard lock(_alarmMutex); // otherwise an outdated NextDue() could overwrite a newer alarm
    const std::optional<TimeSpan> due = _stopping ? TimeSpan::Zero : _timers.NextDue();
    itimerspec alarm{}; // all zero: no alarm
    if (due) {
        const int64_t ticks = std::max<int64_t>(due->ticks, 1);
        alarm.it_value.tv_sec = ticks / TimeSpan::cTicksPerSecond;
        alarm.it_value.tv_nsec = ticks % TimeSpan::cTicksPerSecond * cNanosecondsPerTick;
    }
    timerfd_settime(_alarm, TFD_TIMER_ABSTIME, &alarm, nullptr);
}

void SystemClock::RunTimers() {
    while (!_stopping) {
        uint64_t alarms;
        if (read(_alarm, &alarms, sizeof alarms) < 0) continue;
        while (!_stopping && _timers.RunNext(Elapsed())) {
        }
        SetAlarm();
    }
}

} // namespace Qz
