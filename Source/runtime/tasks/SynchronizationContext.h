#pragma once
// A line of work that runs where, and only when, someone pumps it: the main thread's frames, a sequence of work, a
// pool.
//
//     SynchronizationContext main;
//     SynchronizationContext::Scope scope(main);      // current on this thread from here to the end of the block
//     main.MakeDefault();                             // current on this thread outside of all scopes
//     main.Post([] { Greet(); });                     // from any thread; runs in a later Pump
//     while (playing) main.Pump();
//
// A coroutine that waits for a task goes on in the context that was current when it began to wait. From inside one:
//
//     co_await Yield();                               // goes on in the next Pump
//     co_await SwitchTo(pool.Context());              // goes on there; at once when it is there already
//
// With the context ends whatever would go on in it: posted work is dropped and suspended coroutines are destroyed.
// Nobody may pump or post to it any more by then.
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

    static SynchronizationContext* Current() noexcept; // null where there is none

    void MakeDefault() noexcept; // until the context ends, or another takes its place
    void Post(std::function<void()> work);

    // Both make this context current while they run. What posted work raises leaves them at once; the rest of the work
    // stays for the next call.
    bool PumpOne(); // runs the oldest posted work; false if there is none
    void Pump();    // runs all that is posted by now, but not what that posts in its turn

    bool HasWork() const noexcept { return _postedCount != 0; }
    void WaitForWork() const noexcept; // blocks this thread

    // Makes a context, or none, current on this thread.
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

    void AddSuspended(Waiter& waiter) noexcept; // these three are called under the lock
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
// Without a current context no other work waits for its turn, and the coroutine goes straight on.
inline ContextSwitch Yield() noexcept { return {SynchronizationContext::Current(), true}; }

} // namespace Qz
