#pragma once
// A Waiter represents a suspended coroutine. It is stored in the coroutine's own frame, so waiting needs no allocation.
//
// A Waiter is in two lists: one belongs to the task that the coroutine waits for, the other to the context in which the
// coroutine continues. Whichever of them removes the Waiter first resumes or destroys the coroutine. All lists share
// one lock, the WaitingLock. It is held only while a few pointers change, never while other code runs.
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
    TaskState* task = nullptr;                 // the task that the coroutine waits for; null if there is none
    SynchronizationContext* context = nullptr; // null: the coroutine continues on the thread that ends the task
    bool isPosted = false;                     // whether the coroutine continues when its context is next pumped
    Links inTask;
    Links inContext;

    // Returns whether the coroutine may continue on this thread, because its context is current or it has none.
    bool ResumesHere() const noexcept;
    void Resume() noexcept;  // continues the coroutine immediately, in its context
    void Destroy() noexcept; // destroys the coroutine, its variables, and the coroutines that wait for it
    // Removes the Waiter from both lists. The caller must hold the WaitingLock, and must then resume, post or destroy
    // the coroutine.
    void Detach() noexcept;
};

// A first-in, first-out list of Waiters.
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
