#include "server/systems/DiagnosticGameSystem.h"

#include "runtime/text/Utf.h"
#include "serialization/Markup.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"

#include <algorithm>

namespace Brackwen::Server {

void DiagnosticRecord::Describe(DescriptionOf<DiagnosticRecord>& type) {
    using Self = DiagnosticRecord;
    type.Inside<DiagnosticGameSystem>();
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _circularHistoryLog, _historyWriteIdx)
}

std::vector<std::string> DiagnosticRecord::HistoryLog() const {
    const auto& ring = _circularHistoryLog;
    const auto next = ring.begin() + std::clamp<int64_t>(_historyWriteIdx, 0, static_cast<int64_t>(ring.size()));
    std::vector<std::string> lines;
    if (next != ring.end() && !next->empty()) lines.assign(next, ring.end());
    lines.insert(lines.end(), ring.begin(), next);
    return lines;
}

void DiagnosticRecord::LogToHistory(std::string line) {
    line.resize(CutToUtf16Units(line, cLongestLine).size());
    if (_circularHistoryLog.size() != cHistoryLogSize) { // empty, or saved by a build with a different size
        std::vector<std::string> lines = HistoryLog();
        if (lines.size() > cHistoryLogSize) lines.erase(lines.begin(), lines.end() - cHistoryLogSize);
        _historyWriteIdx = static_cast<int32_t>(lines.size() % cHistoryLogSize);
        lines.resize(cHistoryLogSize);
        _circularHistoryLog = Array<std::string>(lines.begin(), lines.end());
    }
    // The modulo handles damaged states, because they may contain any index.
    const auto index = static_cast<uint32_t>(_historyWriteIdx) % cHistoryLogSize;
    _circularHistoryLog[index] = std::move(line);
    _historyWriteIdx = static_cast<int32_t>((index + 1) % cHistoryLogSize);
}

DiagnosticGameSystem::DiagnosticGameSystem(const Ref<IPersistencyStore>& store)
    : _record(New<CachedPersistencyItem<DiagnosticRecord>>(store, PersistenceID("diagnostics"))) {}

DiagnosticRecord& DiagnosticGameSystem::Record() const {
    Ref<DiagnosticRecord> record;
    if (!_record->TryLoad(record)) {
        record = New<DiagnosticRecord>();
        _record->Save(record, PersistenceFlags::Unsynchronized);
    }
    return *record; // the store keeps it alive
}

void DiagnosticGameSystem::RecordCommandBatch(const SimCommandBatch& batch) {
    Log(Format("CommandBatch[{0}, {1}] applied {2} commands", batch.SessionID, batch.SequenceID,
               batch.Commands.size()));
}

JsonArray DiagnosticGameSystem::History() const {
    JsonArray lines;
    for (std::string& line : Record().HistoryLog()) lines.Add(std::move(line));
    return lines;
}

void DiagnosticGameSystem::RegisterArchivers(ArchiverRegistry& archivers) {
    archivers.Register<DiagnosticRecord>(New<DefaultArchiver<DiagnosticRecord>>());
}

void DiagnosticGameSystem::OnNewGameState(const NewGameOptions& options) {
    Log(Format("Initial Time Offset: {0}", options.TimeParameters.Offset));
}

void DiagnosticGameSystem::OnSessionStarted(DateTime, const StartSessionOptions& options) {
    const JsonValue* time = options.Data.Find("time_coord");
    const auto parameters =
        TimeCoordinationParameters::FromJson(time ? time->TryAs<JsonObject>() : nullptr, options.QzID);
    Log(Format("SessionStarted with Time Offset: {0}", parameters.Offset));
}

void DiagnosticGameSystem::OnStableTimeChanged(DateTime, DateTime newTime, DateTime) {
    Log(Format("New Stable Time: {0} ({1})", newTime, newTime.Ticks()));
}

} // namespace Brackwen::Server
