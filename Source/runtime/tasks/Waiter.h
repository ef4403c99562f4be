#pragma once
// A Waiter stands for a suspended coroutine. It is stored in the coroutine's own frame, so that waiting allocates
// nothing.
//
// A Waiter is on two lists: that of the task that the coroutine waits for, and that of the context in which it
// continues. Whichever of them takes the Waiter first resumes or destroys the coroutine. All these lists share one
// lock, the WaitingLock, which is held while a few pointers change, never while other code runs.
#include <coroutine>

namespace Qz {

class SynchronizationContext;
class TaskState;

struct Waiter {
    struct Links {
        Waiter* previous = nullptr;
        Waiter* next = nullptr;
    };

    std::coroutine_handle<> coroutine;
    TaskState* task = nullptr;                 // null once it has ended
    SynchronizationContext* context = nullptr; // null: it continues wherever the task ends
    bool isPosted = false;                     // ready to continue, when its context is pumped
    Links inTask;
    Links inContext;

    bool GoesOnHere() const noexcept;
    void Resume() noexcept;  // continues the coroutine here and now, in its context
    void Destroy() noexcept; // destroys the coroutine with all that it holds and all that waits for it
    void Detach() noexcept;  // removes it from both lists, under the lock; the caller has to resume or destroy it
};

// First in, first out.
template<Waiter::Links Waiter::*links> class WaiterList {
public:
    Waiter* First() const noexcept { return _first; }
    void Append(Waiter& waiter) noexcept {
        (waiter.*links) = {_last, nullptr};
        (_last ? (_last->*links).next : _first) = &waiter;
        _last = &waiter;
    }
    void Remove(Waiter& waiter) noexcept {
        const auto [previous, next] = waiter.*links;
        (previous ? (previous->*links).next : _first) = next;
        (next ? (next->*links).previous : _last) = previous;
    }

private:
    Waiter* _first = nullptr;
    Waiter* _last = nullptr;
};

class WaitingLock {
public:
    WaitingLock() noexcept;
    ~WaitingLock();
    WaitingLock(const WaitingLock&) = delete;
    WaitingLock& operator=(const WaitingLock&) = delete;
};

} // namespace Qz
