#include "runtime/tasks/TaskState.h"

#include "runtime/tasks/AggregateException.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/tasks/UnseenFailures.h"

#include <utility>

namespace Qz {

namespace {

// The tasks that have ended on this thread and still have coroutines to resume on it, in the order in which they ended.
struct EndedTasks {
    TaskState* first = nullptr;
    TaskState* last = nullptr;
    bool isResuming = false;
};
thread_local EndedTasks tEnded;

} // namespace

TaskState::~TaskState() {
    if (_status == Status::Failed && !_isFailureSeen) ReportUnseenFailure(_allFailures ? _allFailures : _failure);
}

void TaskState::ReleaseHandle() noexcept {
    if (_handles.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
}

void TaskState::ReleaseSource() noexcept {
    if (_sources.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    if (!HasEnded()) Abandon();
    ReleaseHandle();
}

void TaskState::Abandon() noexcept {
    for (bool isFirst = true;; isFirst = false) {
        Waiter* waiter;
        {
            WaitingLock lock;
            _status = Status::Abandoned;
            waiter = _waiters.First();
            if (waiter) waiter->Detach();
        }
        if (isFirst) _status.notify_all();
        if (!waiter) return;
        waiter->Destroy();
    }
}

void TaskState::ThrowUnlessSucceeded() {
    const Status status = GetStatus();
    if (status < Status::Succeeded) throw InvalidOperationException("The task has not ended yet.");
    if (status != Status::Succeeded) std::rethrow_exception(Failure());
}

const std::exception_ptr& TaskState::Failure() noexcept {
    static const std::exception_ptr cNone;
    if (!HasEnded()) return cNone;
    _isFailureSeen = true;
    return _failure;
}

AggregateException TaskState::AllFailures() {
    const std::exception_ptr& failure = Failure();
    if (!failure) return AggregateException({});
    if (!_allFailures) return AggregateException({failure});
    try {
        std::rethrow_exception(_allFailures);
    } catch (const AggregateException& all) {
        return all;
    }
}

bool TaskState::TryClaim() noexcept {
    Status running = Status::Running;
    return _status.compare_exchange_strong(running, Status::Ending);
}

void TaskState::SetFailure(std::exception_ptr failure, Status outcome) noexcept {
    _failure = std::move(failure);
    _outcome = outcome;
}

void TaskState::SetFailures(const AggregateException& failures) {
    SetFailure(failures.Failures().front());
    if (failures.Failures().size() > 1) _allFailures = std::make_exception_ptr(failures);
}

void TaskState::Complete() noexcept {
    bool hasWaiters;
    {
        WaitingLock lock;
        _status.store(_outcome, std::memory_order_release);
        PostWaitersOfOtherContexts();
        hasWaiters = _waiters.First();
    }
    _status.notify_all();
    if (!hasWaiters) return;
    AddHandle();
    (tEnded.last ? tEnded.last->_nextEnded : tEnded.first) = this;
    tEnded.last = this;
    if (!tEnded.isResuming) ResumingTurn turn;
}

void TaskState::PostWaitersOfOtherContexts() noexcept {
    for (Waiter *waiter = _waiters.First(), *next; waiter; waiter = next) {
        next = waiter->inTask.next;
        if (waiter->ResumesHere()) continue;
        waiter->Detach();
        waiter->context->AddPosted(*waiter);
    }
}

// Returns the next waiter to resume on this thread. Posts the waiters before it to their own contexts, because the
// current context may have changed since the task ended.
Waiter* TaskState::TakeWaiter() noexcept {
    while (Waiter* waiter = _waiters.First()) {
        waiter->Detach();
        if (waiter->ResumesHere()) return waiter;
        waiter->context->AddPosted(*waiter);
    }
    return nullptr;
}

bool TaskState::Suspend(Waiter& waiter, std::coroutine_handle<> coroutine) noexcept {
    {
        WaitingLock lock;
        if (HasEnded()) return false;
        if (GetStatus() != Status::Abandoned) {
            waiter.coroutine = coroutine;
            waiter.task = this;
            waiter.context = SynchronizationContext::Current();
            _waiters.Append(waiter);
            if (waiter.context) waiter.context->AddSuspended(waiter);
            return true;
        }
    }
    coroutine.destroy();
    return true;
}

void TaskState::Wait() noexcept {
    { ResumingTurn turn; } // resumes queued coroutines first, because one of them may have to end the task
    for (Status status = GetStatus(); status < Status::Abandoned; status = GetStatus()) _status.wait(status);
}

ResumingTurn::ResumingTurn() noexcept : _wasResuming(std::exchange(tEnded.isResuming, true)) {}

ResumingTurn::~ResumingTurn() {
    while (TaskState* task = tEnded.first) {
        Waiter* waiter;
        bool isLast;
        {
            WaitingLock lock;
            waiter = task->TakeWaiter();
            isLast = !task->_waiters.First();
        }
        if (isLast) {
            tEnded.first = std::exchange(task->_nextEnded, nullptr);
            if (!tEnded.first) tEnded.last = nullptr;
            task->ReleaseHandle();
        }
        if (waiter) waiter->Resume();
    }
    tEnded.isResuming = _wasResuming;
}

} // namespace Qz
