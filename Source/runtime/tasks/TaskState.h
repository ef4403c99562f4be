#pragma once
// The state that all handles of one task share: its status, and the coroutines that wait for it. Callers use Task and
// TaskCompletionSource.
//
// It counts handles, which keep its memory alive, and sources, which can still end the task: its coroutine, or the
// copies of its TaskCompletionSource. If the last source is destroyed without having ended the task, nothing ever will,
// so the coroutines that wait for it are destroyed. In this way a chain of coroutines is destroyed with the innermost
// one, and nothing leaks.
#include "runtime/tasks/Waiter.h"

#include <atomic>
#include <cstdint>
#include <exception>
#include <optional>

namespace Qz {

class AggregateException;

class TaskState {
public:
    // The order matters: from Succeeded on, the task has ended.
    enum class Status : uint32_t { Running, Ending, Abandoned, Succeeded, Failed, Cancelled };

    TaskState() = default; // starts with one source
    virtual ~TaskState();
    TaskState(const TaskState&) = delete;
    TaskState& operator=(const TaskState&) = delete;

    void AddHandle() noexcept { _handles.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseHandle() noexcept;
    bool IsShared() const noexcept { return _handles.load(std::memory_order_acquire) > 1; }
    void AddSource() noexcept { _sources.fetch_add(1, std::memory_order_relaxed); }
    void ReleaseSource() noexcept;

    Status GetStatus() const noexcept { return _status.load(std::memory_order_acquire); }
    bool HasEnded() const noexcept { return GetStatus() >= Status::Succeeded; }
    void ThrowUnlessSucceeded();
    const std::exception_ptr& Failure() noexcept;
    AggregateException AllFailures();

    // To end a task, claim it (if something else might end it, too), then set a value or a failure, if any, and call
    // End.
    bool TryClaim() noexcept;
    void SetFailure(std::exception_ptr failure, Status outcome = Status::Failed) noexcept;
    void SetFailures(const AggregateException& failures);
    void End() noexcept;

    // Returns false if the task has ended, so that the coroutine continues without suspending. If this returns true,
    // the coroutine may already be destroyed.
    bool Suspend(Waiter& waiter, std::coroutine_handle<> coroutine) noexcept;
    void Wait() noexcept; // blocks this thread until the task has ended or nothing is left to end it

private:
    friend struct Waiter;
    friend class ResumingTurn;

    void Abandon() noexcept;
    void PostWaitersOfOtherContexts() noexcept; // these two are called under the lock
    Waiter* TakeWaiter() noexcept;

    std::atomic<uint32_t> _handles = 1; // all sources together count as one
    std::atomic<uint32_t> _sources = 1;
    std::atomic<Status> _status = Status::Running;
    Status _outcome = Status::Succeeded; // what the status is to become
    std::atomic<bool> _isFailureSeen = false;
    TaskState* _nextEnded = nullptr;
    WaiterList<&Waiter::inTask> _waiters;
    std::exception_ptr _failure;
    std::exception_ptr _allFailures; // an AggregateException, if there are several
};

template<class T> class TaskStateOf final : public TaskState {
public:
    std::optional<T> value;
};

// While a thread resumes coroutines, the waiters of tasks that end there are queued, not resumed inside one another, so
// a long chain of them needs no more stack than a short one. The end of the turn resumes them.
class ResumingTurn {
public:
    ResumingTurn() noexcept;
    ~ResumingTurn();
    ResumingTurn(const ResumingTurn&) = delete;
    ResumingTurn& operator=(const ResumingTurn&) = delete;

private:
    bool _isInner;
};

} // namespace Qz
