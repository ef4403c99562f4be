#include "runtime/tasks/SynchronizationContext.h"

#include "runtime/tasks/TaskState.h"

#include <exception>
#include <mutex>
#include <utility>

namespace Qz {

namespace {

constinit std::mutex sWaitingMutex;
thread_local SynchronizationContext* tDefault = nullptr;
thread_local std::optional<SynchronizationContext*> tInScope; // set by the innermost Scope; empty outside of all scopes
thread_local std::exception_ptr tRaisedByPost;

// Posted work is wrapped in a coroutine that nothing waits for, so that a context only has to deal with coroutines.
struct PostedWork {
    struct promise_type {
        PostedWork get_return_object() noexcept { return {}; }
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_never final_suspend() noexcept { return {}; }
        void return_void() noexcept {}
        void unhandled_exception() noexcept { tRaisedByPost = std::current_exception(); }
    };
};

PostedWork RunPosted(SynchronizationContext& context, std::function<void()> work) {
    co_await PostTo(context);
    work();
}

} // namespace

WaitingLock::WaitingLock() noexcept { sWaitingMutex.lock(); }
WaitingLock::~WaitingLock() { sWaitingMutex.unlock(); }

void Waiter::Resume() noexcept {
    SynchronizationContext::Scope scope(context);
    coroutine.resume();
}

bool Waiter::ResumesHere() const noexcept { return !context || context == SynchronizationContext::Current(); }

// Destroying a coroutine also destroys, in nested calls, the coroutines that wait for it. Beyond a depth of cDeepest,
// their destruction is postponed, so that a long chain doesn't overflow the stack.
void Waiter::Destroy() noexcept {
    constexpr int cDeepest = 100;
    static thread_local int tDepth = 0;
    static thread_local Waiter* tPostponed = nullptr;
    if (tDepth == cDeepest) {
        inTask.next = std::exchange(tPostponed, this);
        return;
    }
    ++tDepth;
    coroutine.destroy();
    --tDepth;
    while (tDepth == 0 && tPostponed) std::exchange(tPostponed, tPostponed->inTask.next)->Destroy();
}

void Waiter::Detach() noexcept {
    if (task) std::exchange(task, nullptr)->_waiters.Remove(*this);
    if (context) context->Remove(*this);
}

SynchronizationContext::~SynchronizationContext() {
    for (;;) {
        Waiter* waiter;
        {
            WaitingLock lock;
            waiter = _posted.First() ? _posted.First() : _suspended.First();
            if (waiter) waiter->Detach();
        }
        if (!waiter) break;
        waiter->Destroy();
    }
    if (tInScope == this) tInScope = nullptr;
    if (tDefault == this) tDefault = nullptr;
}

SynchronizationContext* SynchronizationContext::Current() noexcept { return tInScope.value_or(tDefault); }
void SynchronizationContext::MakeDefault() noexcept { tDefault = this; }

void SynchronizationContext::Post(std::function<void()> work) { RunPosted(*this, std::move(work)); }

bool SynchronizationContext::PumpOne() {
    Waiter* waiter;
    {
        WaitingLock lock;
        waiter = _posted.First();
        if (!waiter) return false;
        waiter->Detach();
    }
    std::exception_ptr raised;
    {
        Scope scope(*this);
        ResumingTurn turn;
        waiter->Resume();
        raised = std::exchange(tRaisedByPost, nullptr);
    }
    if (raised) std::rethrow_exception(std::move(raised));
    return true;
}

void SynchronizationContext::Pump() {
    for (uint32_t count = _postedCount; count > 0 && PumpOne(); --count) {
    }
}

void SynchronizationContext::WaitForWork() const noexcept { _postedCount.wait(0); }

void SynchronizationContext::AddSuspended(Waiter& waiter) noexcept {
    waiter.isPosted = false;
    _suspended.Append(waiter);
}

void SynchronizationContext::AddPosted(Waiter& waiter) noexcept {
    waiter.isPosted = true;
    _posted.Append(waiter);
    ++_postedCount;
    _postedCount.notify_one(); // called while locked, because the context may be destroyed after that
}

void SynchronizationContext::Remove(Waiter& waiter) noexcept {
    (waiter.isPosted ? _posted : _suspended).Remove(waiter);
    if (waiter.isPosted) --_postedCount;
}

SynchronizationContext::Scope::Scope(SynchronizationContext* context) noexcept
    : _outer(std::exchange(tInScope, context)) {}

SynchronizationContext::Scope::~Scope() { tInScope = _outer; }

void ContextSwitch::await_suspend(std::coroutine_handle<> coroutine) noexcept {
    WaitingLock lock;
    _waiter.coroutine = coroutine;
    _waiter.context = _context;
    _context->AddPosted(_waiter);
}

} // namespace Qz
