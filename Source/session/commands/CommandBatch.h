#pragma once
// Collects the commands that the client has applied, and sends them to the server in batches, in the order in which
// they were applied. A command that the server applies first waits until all earlier commands have arrived.
//
//     batch->AddToBatch(New<TimeStampedSimCommand>(now, command, hashBefore, hashAfter));
//     co_await batch->FlushPendingBatchAsync();                 // the server now has all commands
//
// A batch is sent when it is full, or some time after its first command, unless another batch is still being sent. When
// the game loses focus, is paused or exits, the current batch and any batch waiting for a retry are sent immediately.
// If a batch can't be delivered, nothing more is sent, because the server can't apply later commands without it. The
// code that handles the OutOfSyncException has to start a new session. AnswerDelayedEvent reports late responses that
// the player is waiting for.
//
// CommandBatch must only be used on the main thread.
#include "runtime/tasks/Cancellation.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/time/Clock.h"
#include "session/AppStateChangedEvent.h"
#include "session/MetaSessionProvider.h"
#include "session/SessionExceptions.h"

#include <deque>

namespace Qz::Core::Config {
class QzConfig;
}

namespace Brackwen::Client {

struct CommandBatchSettings {
    int32_t MaxBatchSize = 10;
    TimeSpan AutoFlushInterval = TimeSpan::FromSeconds(30);
    // The delay before each attempt. The first entry is ignored, because the first attempt is made immediately.
    std::vector<TimeSpan> RetryBackoffIntervals = {TimeSpan::FromMilliseconds(100), TimeSpan::FromMilliseconds(1),
                                                   TimeSpan::FromSeconds(2)};

    static CommandBatchSettings FromConfig(const Config::QzConfig& config); // reads the "batching" section
};

class CommandBatch final : public Object {
public:
    static constexpr std::string_view LogChannel = "CommandBatch";
    using Commands = Array<Ref<TimeStampedSimCommand>>;

    // `clock` and `mainThread` must outlive the batch.
    CommandBatch(IClock& clock, SynchronizationContext& mainThread, const EventChannel& presentation,
                 Ref<MetaSessionProvider> metaServerProvider, CommandBatchSettings settings = {});
    ~CommandBatch() override { CancelPlannedFlush(); }

    void AddToBatch(Ref<TimeStampedSimCommand> command);
    // Completes when the server has received all commands added so far. The task is cancelled after AbortAll().
    // Failures are reported to the player even if the caller handles them.
    Task<> FlushPendingBatchAsync();
    void FlushPendingBatch();

    // Sends a command that the server applies first, after all commands added so far. No other command may be added in
    // the meantime.
    Task<ServerFirstResponse> UploadServerFirstAsync(Ref<TimeStampedSimCommand> command, FetchRequests fetchRequests);

    // Disabling auto flush sends the pending commands, and later commands are only collected. When auto flush is
    // enabled again, they are sent as soon as they are due.
    bool DisableAutoFlush() const noexcept { return _disableAutoFlush; }
    void SetDisableAutoFlush(bool value);

    void AbortPendingBatch() { _pendingBatch.clear(); }
    void AbortAll(); // also ignores later commands, because the session is over

private:
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void PlanFlush(TimeSpan delay);
    void OnFlushDue();
    void CancelPlannedFlush();
    Task<> UploadInTurn(Task<> previous, Commands commands, int32_t sequenceID);
    Task<> Upload(Commands commands, int32_t sequenceID);
    Task<bool> WaitForNextTry(TimeSpan wait); // returns false if the wait was interrupted by a pause or exit
    void RecordAttempt(bool hasArrived);
    Task<ServerFirstResponse> UploadServerFirst(Task<> previous, SimCommandBatch batch, FetchRequests requests);
    void WriteBatchToHistory(const Commands& commands, int32_t sequenceID, std::string_view status);
    // Returns the failure with a list of recently sent commands, to help with debugging.
    OutOfSyncException AddCommandHistory(const std::exception_ptr& error, const Commands& failedCurrentBatch) const;

    IClock& _clock;
    SynchronizationContext& _mainThread;
    const EventChannel _presentation;
    Ref<MetaSessionProvider> _metaServerProvider;
    const CommandBatchSettings _settings;
    Subscriber _subscriber;

    Commands _pendingBatch;
    Task<> _lastUpload; // ends after all earlier uploads; null before the first one
    int32_t _batchSequenceID = 0;
    std::deque<std::string> _commandHistory; // the most recent commands, oldest first

    Timer _plannedFlush;
    bool _isFlushPlanned = false;
    bool _disableAutoFlush = false;
    std::optional<TimeSpan> _suspendedFlushTime; // when the first command added without auto flush is due
    CancellationTokenSource _retryWait;          // cancels the wait before the next attempt
    int32_t _failedAttempts = 0;                 // number of consecutive failures
    Task<> _answer;                              // the latest response that the player has had to wait for
    bool _isAnswerDelayed = false;               // value in the last AnswerDelayedEvent
    bool _isAborted = false;
};

} // namespace Brackwen::Client
