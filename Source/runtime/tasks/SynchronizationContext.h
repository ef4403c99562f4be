#pragma once
// A queue of work that runs only when a thread pumps it. Typical uses are the main thread's frame loop, sequential
// work, and thread pools.
//
//     SynchronizationContext main;
//     SynchronizationContext::Scope scope(main);      // makes it current on this thread until the end of the block
//     main.MakeDefault();                             // makes it current on this thread outside of all scopes
//     main.Post([] { Greet(); });                     // callable from any thread; runs in a later Pump
//     while (playing) main.Pump();
//
// A coroutine that waits for a task continues in the context that was current when it began to wait. Coroutines can
// also switch contexts explicitly:
//
//     co_await Yield();                               // continues in the next Pump
//     co_await SwitchTo(pool.Context());              // continues in the pool; immediately if already there
//
// Destroying a context drops its posted work and destroys the coroutines that would continue in it. At that time,
// nothing may pump the context or post to it any more.
#include "runtime/tasks/Waiter.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>

namespace Qz {

class SynchronizationContext {
public:
    SynchronizationContext() = default;
    ~SynchronizationContext();
    SynchronizationContext(const SynchronizationContext&) = delete;
    SynchronizationContext& operator=(const SynchronizationContext&) = delete;

    static SynchronizationContext* Current() noexcept; // null if there is none

    void MakeDefault() noexcept; // until this context is destroyed, or another one becomes the default
    void Post(std::function<void()> work);

    // Both functions make this context current while they run. If posted work throws, they rethrow the exception
    // immediately, and the remaining work stays queued for the next call.
    bool PumpOne(); // runs the oldest posted work; returns false if there is none
    void Pump();    // runs all work posted so far, but not the work that it posts in turn

    bool HasWork() const noexcept { return _postedCount != 0; }
    void WaitForWork() const noexcept; // blocks this thread until there is work

    // Makes a context current on this thread until the end of the scope. Null means no context.
    class Scope {
    public:
        explicit Scope(SynchronizationContext* context) noexcept;
        explicit Scope(SynchronizationContext& context) noexcept : Scope(&context) {}
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        std::optional<SynchronizationContext*> _outer;
    };

private:
    friend struct Waiter;
    friend class TaskState;
    friend class ContextSwitch;

    // The callers of these three functions must hold the WaitingLock.
    void AddSuspended(Waiter& waiter) noexcept;
    void AddPosted(Waiter& waiter) noexcept;
    void Remove(Waiter& waiter) noexcept;

    WaiterList<&Waiter::inContext> _suspended;
    WaiterList<&Waiter::inContext> _posted;
    std::atomic<uint32_t> _postedCount = 0;
};

class ContextSwitch {
public:
    ContextSwitch(SynchronizationContext* context, bool evenIfCurrent) noexcept
        : _context(context), _evenIfCurrent(evenIfCurrent) {}

    bool await_ready() const noexcept {
        return !_context || (!_evenIfCurrent && _context == SynchronizationContext::Current());
    }
    void await_suspend(std::coroutine_handle<> coroutine) noexcept;
    void await_resume() const noexcept {}

private:
    SynchronizationContext* _context;
    bool _evenIfCurrent;
    Waiter _waiter;
};

inline ContextSwitch SwitchTo(SynchronizationContext& context) noexcept { return {&context, false}; }
inline ContextSwitch PostTo(SynchronizationContext& context) noexcept { return {&context, true}; }
// If no context is current, the coroutine continues immediately.
inline ContextSwitch Yield() noexcept { return {SynchronizationContext::Current(), true}; }

} // namespace Qz
