#pragma once
// A log of a player's latest commands, batches and time changes. It is stored with the player's state, and included in
// failure reports.
//
//     diagnostics->RecordCommand(*stamped);
//     diagnostics->History()                          // the last 50 lines, the oldest first
#include "server/ResultEnvelope.h"
#include "simulation/commands/TimeStampedSimCommand.h"
#include "simulation/persistency/CachedPersistencyItem.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Server {

class DiagnosticRecord final : public Object {
public:
    static constexpr int32_t cHistoryLogSize = 50;
    static constexpr int32_t cLongestLine = 300; // in characters; limited because each call loads and stores all lines
    static void Describe(DescriptionOf<DiagnosticRecord>& type);

    void LogToHistory(std::string line);
    std::vector<std::string> HistoryLog() const; // returns the oldest line first

private:
    // A ring buffer. Until it has been filled once, the string at _historyWriteIdx is empty.
    Array<std::string> _circularHistoryLog;
    int32_t _historyWriteIdx = 0;
};

class DiagnosticGameSystem final : public Object, public ISynchronizedGameSystem {
public:
    explicit DiagnosticGameSystem(const Ref<IPersistencyStore>& store);

    void RecordCommand(const TimeStampedSimCommand& command) { Log(command.ToString()); }
    void RecordCommandBatch(const SimCommandBatch& batch);
    JsonArray History() const;

    const Type& SystemType() const override { return TypeOf<DiagnosticGameSystem>(); }
    void RegisterArchivers(ArchiverRegistry& archivers) override;
    void OnNewGameState(const NewGameOptions& options) override;
    void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) override;
    void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) override;

private:
    DiagnosticRecord& Record() const;
    void Log(std::string line) { Record().LogToHistory(std::move(line)); }

    const Ref<CachedPersistencyItem<DiagnosticRecord>> _record;
};

} // namespace Brackwen::Server
