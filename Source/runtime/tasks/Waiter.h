#pragma once
// A suspended coroutine on its way back. It sits in the coroutine's own frame, so that waiting allocates nothing.
//
// It is on two lists: that of the task it waits for, and that of the context it goes on in. Each of the two may come to
// its end first and then ends the coroutine; which of them has it is settled under one lock for the whole process, the
// WaitingLock. It is held for a few pointers' changes, never while anybody's code runs.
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
    TaskState* task = nullptr;                 // null from the moment it has ended
    SynchronizationContext* context = nullptr; // null: it goes on wherever the task ends
    bool isPosted = false;                     // ready to go on, when its context is pumped
    Links inTask;
    Links inContext;

    bool GoesOnHere() const noexcept;
    void Resume() noexcept;  // the coroutine goes on here and now, in its context
    void Destroy() noexcept; // destroys the coroutine with all that it holds and all that waits for it
    void Detach() noexcept;  // takes it off both lists, under the lock; whoever does it has to resume or destroy it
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
