#pragma once
// The state that all handles of a task share: its status, and the coroutines that wait for it. Use Task or
// TaskCompletionSource instead of this class.
//
// The state counts its handles and its sources. Handles keep its memory alive. Sources can still end the task: they are
// its coroutine, or the copies of its TaskCompletionSource. If the last source is destroyed before the task has ended,
// nothing can end the task any more, so the coroutines that wait for it are destroyed. A chain of coroutines is
// therefore destroyed together with the innermost one, and nothing leaks.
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

    // To end a task, call TryClaim if something else might also end it, set the value or the failure, if any, and call
    // Complete.
    bool TryClaim() noexcept;
    void SetFailure(std::exception_ptr failure, Status outcome = Status::Failed) noexcept;
    void SetFailures(const AggregateException& failures);
    void Complete() noexcept;

    // Makes a coroutine wait for the task. Returns false if the task has already ended, so that the coroutine continues
    // immediately. If this returns true, the coroutine may already have been destroyed.
    bool Suspend(Waiter& waiter, std::coroutine_handle<> coroutine) noexcept;
    void Wait() noexcept; // blocks this thread until the task has ended or nothing is left to end it

private:
    friend struct Waiter;
    friend class ResumingTurn;

    void Abandon() noexcept;
    // The callers of these two functions must hold the WaitingLock.
    void PostWaitersOfOtherContexts() noexcept;
    Waiter* TakeWaiter() noexcept;

    std::atomic<uint32_t> _handles = 1; // all sources together count as one
    std::atomic<uint32_t> _sources = 1;
    std::atomic<Status> _status = Status::Running;
    Status _outcome = Status::Succeeded; // the status that Complete sets
    std::atomic<bool> _isFailureSeen = false;
    TaskState* _nextEnded = nullptr;
    WaiterList<&Waiter::inTask> _waiters;
    std::exception_ptr _failure;
    std::exception_ptr _allFailures; // an AggregateException if there are several failures; otherwise null
};

template<class T> class TaskStateOf final : public TaskState {
public:
    std::optional<T> value;
};

// While a thread has a ResumingTurn, coroutines that wait for tasks ending on that thread are queued. The destructor
// resumes them one after the other, so a long chain of coroutines needs no more stack than a short one.
class ResumingTurn {
public:
    ResumingTurn() noexcept;
    ~ResumingTurn();
    ResumingTurn(const ResumingTurn&) = delete;
    ResumingTurn& operator=(const ResumingTurn&) = delete;

private:
    bool _wasResuming;
};

} // namespace Qz
