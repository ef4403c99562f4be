#pragma once
// A metric measures how long something takes, or counts how often it happens.
//
//     PerfMetric metric("LoadRoom", clock);                        // its destructor writes the milliseconds since then
//     metric.M1 = room;
//     PerfMetric::Count("RoomsLoaded", 1, room);
//
// The host sets the Writer once, before there are other threads. Without one, metrics go nowhere.
#include "runtime/objects/Ref.h"
#include "runtime/time/Clock.h"

namespace Qz::Multiplayer {

class IPerfMetricWriter {
public:
    virtual ~IPerfMetricWriter() = default;
    virtual void Write(std::string_view name, std::string_view m1, std::string_view m2, std::string_view m3,
                       std::string_view m4, int64_t value) = 0;
};

class PerfMetric {
public:
    static inline Ref<IPerfMetricWriter> Writer;

    PerfMetric(std::string name, const IClock& clock)
        : _name(std::move(name)), _clock(clock), _start(clock.Elapsed()) {}
    PerfMetric(const PerfMetric&) = delete;
    ~PerfMetric() { Stop(); }

    void Stop(); // only the first call counts
    static void Count(std::string_view name, int64_t value, std::string_view m1 = {}, std::string_view m2 = {},
                      std::string_view m3 = {}, std::string_view m4 = {});

    std::string M1, M2, M3, M4;

private:
    std::string _name;
    const IClock& _clock;
    TimeSpan _start;
    bool _isStopped = false;
};

} // namespace Qz::Multiplayer
