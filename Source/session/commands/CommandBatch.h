#pragma once
// Collects the commands that the client has applied and the server has yet to repeat. They are sent in the order in
// which they were applied, one batch after the other. A command that the server applies first waits until all those
// before it have arrived.
//
//     batch->AddToBatch(New<TimeStampedSimCommand>(now, command, hashBefore, hashAfter));
//     co_await batch->FlushPendingBatchAsync();                 // from here on the server knows of all that was done
//
// A batch is sent when it is full, or some time after its first command (but not while another one is on its way). When
// the game loses the focus, pauses or ends, the batch is sent immediately, and so is a batch that waits for another
// attempt. If a batch can't be delivered, nothing more is sent, because later commands would be worth nothing to the
// server. The code that handles the OutOfSyncException has to start a new session. While the player waits for an answer
// that is late, AnswerDelayedEvent says so.
//
// Everything here happens on the main thread.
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
    // The wait before each attempt. The first attempt is made immediately, whatever its entry says.
    std::vector<TimeSpan> RetryBackoffIntervals = {TimeSpan::FromMilliseconds(100), TimeSpan::FromMilliseconds(1),
                                                   TimeSpan::FromSeconds(2)};

    static CommandBatchSettings FromConfig(const Config::QzConfig& config); // its section "batching"
};

class CommandBatch final : public Object {
public:
    static constexpr std::string_view LogChannel = "CommandBatch";
    using Commands = Array<Ref<TimeStampedSimCommand>>;

    // The clock and the thread outlive the batch.
    CommandBatch(IClock& clock, SynchronizationContext& mainThread, const EventChannel& presentation,
                 Ref<MetaSessionProvider> metaServerProvider, CommandBatchSettings settings = {});
    ~CommandBatch() override { CancelPlannedFlush(); }

    void AddToBatch(Ref<TimeStampedSimCommand> command);
    // Completes when the server has everything that was added so far. It is cancelled after AbortAll(). A failure is
    // reported to the player even if the caller handles it.
    Task<> FlushPendingBatchAsync();
    void FlushPendingBatch();

    // Sends a command that the server applies first, after all that was added so far. Nothing else may be added
    // in the meantime.
    Task<ServerFirstResponse> UploadServerFirstAsync(Ref<TimeStampedSimCommand> command, FetchRequests fetchRequests);

    // Disabling auto flush sends the pending commands; later ones are only collected. When it is enabled again, they
    // are sent as soon as they are due.
    bool DisableAutoFlush() const noexcept { return _disableAutoFlush; }
    void SetDisableAutoFlush(bool value);

    void AbortPendingBatch() { _pendingBatch.clear(); }
    void AbortAll(); // for good: this player, or this session, is over

private:
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void PlanFlush(TimeSpan delay);
    void OnFlushDue();
    void CancelPlannedFlush();
    Task<> UploadInTurn(Task<> previous, Commands commands, int32_t sequenceID);
    Task<> Upload(Commands commands, int32_t sequenceID);
    Task<bool> WaitForNextTry(TimeSpan wait); // false if the game's pause or end cut the wait short
    void CountTry(bool hasArrived);
    Task<ServerFirstResponse> UploadServerFirst(Task<> previous, SimCommandBatch batch, FetchRequests requests);
    void WriteBatchToHistory(const Commands& commands, int32_t sequenceID, std::string_view status);
    // Returns the same failure, with the commands that were sent lately, to help find the reason.
    OutOfSyncException AddCommandHistory(const std::exception_ptr& error, const Commands& failedCurrentBatch) const;

    IClock& _clock;
    SynchronizationContext& _mainThread;
    const EventChannel _presentation;
    Ref<MetaSessionProvider> _metaServerProvider;
    const CommandBatchSettings _settings;
    Subscriber _subscriber;

    Commands _pendingBatch;
    Task<> _lastUpload; // ends after all others; null before the first
    int32_t _batchSequenceID = 0;
    std::deque<std::string> _commandHistory; // the latest commands, the oldest first

    Timer _plannedFlush;
    bool _isFlushPlanned = false;
    bool _disableAutoFlush = false;
    std::optional<TimeSpan> _suspendedFlushTime; // when a flush became due while it was disabled
    CancellationTokenSource _untilNextTry;       // cancels the wait before another attempt
    int32_t _failedTries = 0;                    // in a row
    Task<> _answer;                              // the answer for which the player waits, or has waited
    bool _isAnswerDelayed = false;               // as the last AnswerDelayedEvent said
    bool _isAborted = false;
};

} // namespace Brackwen::Client
