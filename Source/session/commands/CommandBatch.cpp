#include "session/commands/CommandBatch.h"

#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "runtime/tasks/AggregateException.h"
#include "runtime/tasks/Delay.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionEvents.h"
#include "session/diagnostics/FailureText.h"
#include "session/online/RESTfulConnection.h"

#include <algorithm>

namespace Brackwen::Client {

static constexpr size_t cCommandHistorySize = 30;
// A command that the player is waiting for fails if the delay before its next attempt exceeds this limit.
static constexpr TimeSpan cMaxWaitBeforeRetry = TimeSpan::FromSeconds(5);
// The player is notified of a late response after more than cFailuresBeforeNotice failed attempts, or after
// cWaitBeforeNotice.
static constexpr int32_t cFailuresBeforeNotice = 2;
static constexpr TimeSpan cWaitBeforeNotice = TimeSpan::FromSeconds(10);

// Returns the elements in quotes, one per line.
template<class List> static std::string Quoted(const List& lines) {
    std::string text;
    for (const auto& line : lines) text += (text.empty() ? "    \"" : ",\n    \"") + TextOf(line) + '"';
    return text.empty() ? text : text + '\n';
}

CommandBatchSettings CommandBatchSettings::FromConfig(const Config::QzConfig& config) {
    CommandBatchSettings settings;
    if (const auto size = config.GetValue<int32_t>("batching.max_size"); size > 0) settings.MaxBatchSize = size;
    if (const auto wait = config.GetValue<int32_t>("batching.auto_flush_ms"); wait > 0)
        settings.AutoFlushInterval = TimeSpan::FromMilliseconds(wait);
    const auto waits = config.GetValueAsList<int64_t>("batching.retry_backoffs_ms");
    if (!waits || waits->empty()) return settings;
    settings.RetryBackoffIntervals.clear();
    for (const int64_t wait : *waits)
        settings.RetryBackoffIntervals.push_back(TimeSpan::FromMilliseconds(static_cast<double>(wait)));
    return settings;
}

CommandBatch::CommandBatch(IClock& clock, SynchronizationContext& mainThread, const EventChannel& presentation,
                           Ref<MetaSessionProvider> metaServerProvider, CommandBatchSettings settings)
    : _clock(clock), _mainThread(mainThread), _presentation(presentation),
      _metaServerProvider(std::move(metaServerProvider)), _settings(std::move(settings)) {
    _subscriber.SubscribeGlobal(presentation, {this, &CommandBatch::OnAppStateChanged});
}

void CommandBatch::OnAppStateChanged(const AppStateChangedEvent& event) {
    using enum AppStateChange;
    const AppStateChange change = event.StateChange;
    if (change != LostFocus && change != Paused && change != Restarting && change != Exiting) return;
    FlushPendingBatch();
    _retryWait.Cancel(); // retries immediately, because the game may be closed before the wait ends
}

void CommandBatch::AddToBatch(Ref<TimeStampedSimCommand> command) {
    if (_isAborted) return;
    _pendingBatch.push_back(std::move(command));
    if (_disableAutoFlush) {
        const TimeSpan due = _clock.Elapsed() + _settings.AutoFlushInterval;
        _suspendedFlushTime = std::min(_suspendedFlushTime.value_or(due), due);
    } else if (std::ssize(_pendingBatch) < _settings.MaxBatchSize) {
        PlanFlush(_settings.AutoFlushInterval);
    } else {
        FlushPendingBatch();
    }
}

void CommandBatch::SetDisableAutoFlush(bool value) {
    if (std::exchange(_disableAutoFlush, value) == value) return;
    const std::optional<TimeSpan> due = std::exchange(_suspendedFlushTime, std::nullopt);
    if (_pendingBatch.empty()) return;
    const TimeSpan left = due ? *due - _clock.Elapsed() : _settings.AutoFlushInterval;
    if (value || std::ssize(_pendingBatch) > _settings.MaxBatchSize || left <= TimeSpan::Zero)
        FlushPendingBatch();
    else
        PlanFlush(left);
}

// The clock may invoke the callback on another thread.
void CommandBatch::PlanFlush(TimeSpan delay) {
    if (std::exchange(_isFlushPlanned, true)) return;
    _plannedFlush = _clock.CallAt(_clock.Elapsed() + delay, [self = WeakTo(this), &main = _mainThread] {
        main.Post([self] {
            if (const Ref<CommandBatch> batch = self.Lock()) batch->OnFlushDue();
        });
    });
}

// While an earlier batch is being sent, commands wait for the next interval. Otherwise, many small batches would pile
// up while the connection is broken, and then reach the server together.
void CommandBatch::OnFlushDue() {
    if (!_lastUpload || _lastUpload.HasEnded()) return FlushPendingBatch();
    CancelPlannedFlush(); // commands added since this call was posted may have planned another flush
    PlanFlush(_settings.AutoFlushInterval);
}

void CommandBatch::CancelPlannedFlush() {
    _isFlushPlanned = false;
    _plannedFlush.Cancel();
}

void CommandBatch::FlushPendingBatch() {
    if (!_pendingBatch.empty()) (void)FlushPendingBatchAsync();
}

Task<> CommandBatch::FlushPendingBatchAsync() {
    if (_isAborted) {
        const TaskCompletionSource<> never;
        never.SetCancelled();
        return never.GetTask();
    }
    CancelPlannedFlush();
    _suspendedFlushTime.reset();
    if (!_pendingBatch.empty()) {
        const SynchronizationContext::Scope scope(_mainThread);
        _lastUpload = UploadInTurn(_lastUpload, std::exchange(_pendingBatch, {}), _batchSequenceID++);
        DeferredClient::ForgetTask(_lastUpload); // reports failures even if no caller awaits the task
    }
    return _lastUpload ? _lastUpload : CompletedTask();
}

Task<> CommandBatch::UploadInTurn(Task<> previous, Commands commands, int32_t sequenceID) {
    if (previous) co_await previous.End();
    try {
        co_await Upload(commands, sequenceID);
    } catch (...) {
        WriteBatchToHistory(commands, sequenceID, "FAILED");
        AbortAll();
        throw;
    }
    WriteBatchToHistory(commands, sequenceID, "SUCCESS");
}

Task<> CommandBatch::Upload(Commands commands, int32_t sequenceID) {
    QzLogger::LogVerbose(LogChannel, "Attempting to flushing batch of {0} sim commands.", commands.size());
    const std::vector<TimeSpan>& waits = _settings.RetryBackoffIntervals;
    std::vector<std::exception_ptr> failures;
    for (size_t tries = 1; !_isAborted; ++tries) {
        std::exception_ptr refusal;
        try {
            if (const Ref<IMetaServerSession> session = _metaServerProvider->Session()) {
                co_await session->UploadSimCommandsAsync({_clock.UtcNow(), commands, "", sequenceID});
                RecordAttempt(true);
                co_return;
            }
        } catch (const OutOfSyncException&) {
            refusal = std::current_exception();
        } catch (...) {
            failures.push_back(std::current_exception());
            QzLogger::LogError(LogChannel, "Batch submission failed: {0}", FailureText::Of(failures.back()).message);
            RecordAttempt(false);
        }
        if (_isAborted) break;
        if (refusal) throw AddCommandHistory(refusal, commands);
        if (tries >= waits.size()) {
            // Doesn't log the contents of the commands, because names, addresses and receipts are private.
            QzLogger::LogError(LogChannel,
                               "Failed to flush batch of {0} sim commands after {1} retries. Commands:\n{2}",
                               commands.size(), tries, Quoted(commands));
            throw AddCommandHistory(
                std::make_exception_ptr(OutOfSyncException(
                    "batch_flush_failed", std::make_exception_ptr(AggregateException(std::move(failures))))),
                commands);
        }
        if (!co_await WaitForNextTry(waits[tries])) --tries; // an interrupted wait doesn't count as an attempt
    }
    throw OperationCanceledException();
}

void CommandBatch::RecordAttempt(bool hasArrived) {
    _failedAttempts = hasArrived ? 0 : _failedAttempts + 1;
    const bool isDelayed = _failedAttempts > cFailuresBeforeNotice && _answer && !_answer.HasEnded();
    if (std::exchange(_isAnswerDelayed, isDelayed) != isDelayed)
        PublishGlobal(_presentation, AnswerDelayedEvent{isDelayed});
}

Task<bool> CommandBatch::WaitForNextTry(TimeSpan wait) {
    _retryWait = {};
    const Task<> waited = Delay(_clock, wait, _retryWait.GetToken());
    co_await waited.End();
    co_return !waited.WasCancelled();
}

Task<ServerFirstResponse> CommandBatch::UploadServerFirstAsync(Ref<TimeStampedSimCommand> command,
                                                               FetchRequests fetchRequests) {
    const SynchronizationContext::Scope scope(_mainThread);
    const Task<> previous = FlushPendingBatchAsync();
    const Task<ServerFirstResponse> upload =
        UploadServerFirst(previous, {{}, {std::move(command)}, "", _batchSequenceID++}, std::move(fetchRequests));
    _lastUpload = _answer = upload;
    // If a broken connection reports no error, the first attempt takes half a minute to fail. A long wait is therefore
    // treated like failed attempts.
    const auto reportDelay = [self = WeakTo(this)] {
        const Ref<CommandBatch> batch = self.Lock();
        if (!batch) return;
        batch->_failedAttempts += cFailuresBeforeNotice;
        batch->RecordAttempt(false);
    };
    DeferredClient::ForgetTask(DeferredClient::WithTimeout(_clock, upload, cWaitBeforeNotice, reportDelay));
    return upload;
}

// Retries after short connection failures. If only the response was lost, the server sends it again.
Task<ServerFirstResponse> CommandBatch::UploadServerFirst(Task<> previous, SimCommandBatch batch,
                                                          FetchRequests requests) {
    co_await previous;
    const std::vector<TimeSpan>& waits = _settings.RetryBackoffIntervals;
    std::exception_ptr failure;
    for (size_t tries = 1;; ++tries) {
        bool mayTryAgain = false;
        try {
            const Ref<IMetaServerSession> session = _metaServerProvider->Session();
            if (!session) throw InvalidOperationException("There is no session to send a command to.");
            batch.ClientSendTimestamp = _clock.UtcNow();
            ServerFirstResponse response = co_await session->UploadServerFirstSimCommandAsync(batch, requests);
            RecordAttempt(true);
            WriteBatchToHistory(batch.Commands, batch.SequenceID, response.IsSoftFailure() ? "SOFT FAIL" : "SUCCESS");
            co_return response;
        } catch (const OutOfSyncException&) {
            failure = std::make_exception_ptr(AddCommandHistory(std::current_exception(), batch.Commands));
        } catch (const SessionResponseException&) {
            failure = std::current_exception();
            RecordAttempt(false);
            mayTryAgain = tries < waits.size() && waits[tries] <= cMaxWaitBeforeRetry;
        } catch (...) {
            failure = std::current_exception();
        }
        if (!mayTryAgain) break;
        if (!co_await WaitForNextTry(waits[tries])) --tries;
        if (_isAborted) throw OperationCanceledException();
    }
    AbortAll();
    std::rethrow_exception(failure);
}

void CommandBatch::AbortAll() {
    _isAborted = true;
    RecordAttempt(true); // dismisses the notice about a late response
    CancelPlannedFlush();
    AbortPendingBatch();
}

void CommandBatch::WriteBatchToHistory(const Commands& commands, int32_t sequenceID, std::string_view status) {
    for (const Ref<TimeStampedSimCommand>& command : commands) {
        _commandHistory.push_back(Format("[{0}] {1}({2})", sequenceID, command, status));
        if (_commandHistory.size() > cCommandHistorySize) _commandHistory.pop_front();
    }
}

OutOfSyncException CommandBatch::AddCommandHistory(const std::exception_ptr& error,
                                                   const Commands& failedCurrentBatch) const {
    return OutOfSyncException(MessageOf(error) + "\n{\n  \"command_history\": [\n" + Quoted(_commandHistory) +
                                  "  ],\n  \"failed_cmd_batch\": [\n" + Quoted(failedCurrentBatch) + "  ]\n}\n",
                              error);
}

} // namespace Brackwen::Client
