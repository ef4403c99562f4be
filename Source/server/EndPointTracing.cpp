#include "server/EndPointTracing.h"

#include "core/logging/QzLogger.h"
#include "runtime/Heap.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Server {

using Core::QzLogger;

QZ_ENUMERATION(EndPointTracingLevel, None, BasicStats, DetailedStats, StatsWithSnapshotCapture)

static int64_t Milliseconds(TimeSpan span) { return span.ticks / TimeSpan::cTicksPerMillisecond; }

void EndPointTracing::Begin(std::string_view endpoint) {
    if (Level == EndPointTracingLevel::None) return;
    _start = _clock.Elapsed();
    _steps = {{"endpoint", endpoint}};
    _memory = {};
}

EndPointTracing::Step::Step(EndPointTracing& tracing, std::string name)
    : _tracing(tracing), _name(std::move(name)), _start(tracing._start ? tracing._clock.Elapsed() : TimeSpan()),
      _memory(tracing._start && tracing.MeasuresMemory() ? Heap::Read().used : 0) {}

EndPointTracing::Step::~Step() {
    if (!_tracing._start) return;
    _tracing._steps.Set(_name, Milliseconds(_tracing._clock.Elapsed() - _start));
    if (!_tracing.MeasuresMemory()) return;
    const int64_t memory = Heap::Read().used;
    _tracing._memory.Set(_name, memory);
    _tracing._memory.Set(_name + ".Delta", memory - _memory);
}

void EndPointTracing::Finish(JsonObject& envelope) {
    const std::string player = std::exchange(QzID, {});
    if (!_start) return;
    const int64_t total = Milliseconds(_clock.Elapsed() - *_start);
    _start.reset();
    envelope.Set("total_ms", total);
    envelope.Set("stats", _steps);
    std::string text = Format("Total Timing: {0}ms \nEnd Point Tracing Data: {1}\n", total, JsonValue(_steps).ToJson());
    if (!_memory.IsEmpty()) {
        text += "End Point Memory: {";
        std::string_view separator;
        for (const auto& [name, bytes] : _memory) {
            // There is no garbage collector, so all collection counts are 0.
            text += Format("{0}\"{1}\": {{\"Collections\": [0, 0, 0], \"TotalMemory\": {2}}}", separator, name,
                           bytes.As<int64_t>());
            separator = ", ";
        }
        text += "}\n";
    }
    QzLogger::LogForced("DLLExports", "{0}QZID {1}", text, player);
}

} // namespace Brackwen::Server
