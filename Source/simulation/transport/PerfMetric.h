#pragma once
// Measures how long an operation takes, or counts how often an event happens.
//
//     PerfMetric metric("LoadRoom", clock);                        // the destructor writes the elapsed milliseconds
//     metric.M1 = room;
//     PerfMetric::Count("RoomsLoaded", 1, room);
//
// The host sets Writer once, before it starts other threads. Without a writer, metrics are discarded.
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

    void Stop(); // only the first call has an effect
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
