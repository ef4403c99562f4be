#pragma once
// Measures how long a server call and its steps take. The times are added to the call's answer and to the log. The
// configuration passed to ServerHost::Init turns this on: {"game_sim": {"end_point_tracing": "BasicStats"}}.
//
//     tracing.Begin("StartSession");
//     {
//         const auto step = tracing.Measure("GameConstruct.Version");
//         …
//     }
//     tracing.Finish(envelope);                            // adds "total_ms" and "stats", unless Level is None
#include "runtime/json/JsonValue.h"
#include "runtime/time/Clock.h"

#include <optional>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Brackwen::Server {

using namespace Qz;

enum class EndPointTracingLevel : int32_t { None, BasicStats, DetailedStats, StatsWithSnapshotCapture };
void Describe(DescriptionOf<EndPointTracingLevel>& type);

class EndPointTracing {
public:
    explicit EndPointTracing(const IClock& clock) : _clock(clock) {}

    EndPointTracingLevel Level = EndPointTracingLevel::None;
    std::string QzID; // the player of the current call, for the log

    void Begin(std::string_view endpoint);
    void Finish(JsonObject& envelope); // may be called without Begin

    class [[nodiscard]] Step {
    public:
        Step(EndPointTracing& tracing, std::string name);
        Step(const Step&) = delete;
        ~Step();

    private:
        EndPointTracing& _tracing;
        const std::string _name;
        const TimeSpan _start;
        const int64_t _memory;
    };
    Step Measure(std::string name) { return Step(*this, std::move(name)); }

private:
    bool MeasuresMemory() const { return Level >= EndPointTracingLevel::DetailedStats; }

    const IClock& _clock;
    std::optional<TimeSpan> _start;
    JsonObject _steps;
    JsonObject _memory; // the bytes in use after each step, and how many of them the step has added
};

} // namespace Brackwen::Server
