#pragma once
// Counts and times what happens, for whoever wants to know.
//
//     PerfMetric metric("LoadRoom", clock);                        // writes the milliseconds that passed at its end
//     metric.M1 = room;
//     PerfMetric::Count("RoomsLoaded", 1, room);
//
// The host says where it goes, once, before other threads speak; until then it goes nowhere.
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

    void Stop(); // the first time counts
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
