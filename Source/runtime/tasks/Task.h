#pragma once
// Asynchronous work that ends with a value, with a failure, or by being cancelled. A function that returns a Task and
// uses co_await or co_return is a coroutine:
//
//     Task<int> Score(Ref<Player> player) {           // parameters by value: references may dangle after a co_await
//         Ref<Card> card = co_await Fetch(player);    // returns the value, or throws the failure unchanged
//         co_return card->Points();
//     }
//     Task<int> score = Score(ann);                   // runs immediately, until it has to wait
//     if (score.HasSucceeded()) Show(score.Result());
//
// A Task is a handle: copies refer to the same work, any number of coroutines may wait for it, and the work continues
// even if all handles are destroyed. A waiting coroutine continues in the SynchronizationContext that was current when
// it began to wait: immediately if the task ends there, otherwise in that context's next pump. Without a context, it
// continues on the thread that ends the task. Resumed coroutines are never nested: if a resumed coroutine ends a task,
// the coroutines that wait for that task continue once the resumed one waits or returns.
//
// A coroutine that is a member function of an Object keeps the object alive while it runs. A lambda must live as long
// as its task. Either use parameters instead of captures, or pass the lambda to RunOn, Defer or ContinueWith, which
// keep it alive (see Combine.h).
//
// A coroutine that can never continue is destroyed, together with its local variables and the coroutines that wait for
// it. This happens if the context in which it would continue is destroyed, or if nothing is left that could end the
// task it waits for.
#include "runtime/tasks/TaskState.h"

#include <concepts>
#include <type_traits>
#include <utility>

namespace Qz {

class Object;
struct ControlBlock;
class EndAwaiter;
template<class T = void> class Task;

// The part of a coroutine's promise that doesn't depend on the type of its result.
class TaskPromise {
public:
    std::suspend_never initial_suspend() const noexcept { return {}; }
    void unhandled_exception() noexcept;

    struct FinalAwaiter {
        bool await_ready() const noexcept { return false; }
        template<class Promise> void await_suspend(std::coroutine_handle<Promise> coroutine) const noexcept {
            Finish(coroutine, coroutine.promise());
        }
        void await_resume() const noexcept {}
    };
    FinalAwaiter final_suspend() const noexcept { return {}; }

protected:
    explicit TaskPromise(TaskState* state, const Object* object = nullptr) noexcept;
    ~TaskPromise();

    TaskState* _state;

private:
    static void Finish(std::coroutine_handle<> coroutine, TaskPromise& promise) noexcept;

    ControlBlock* _keptObject; // the object of this member function; null if there is none
};

// A task without a value. It is also the base class of every Task<T>.
template<> class [[nodiscard]] Task<void> {
public:
    Task() noexcept = default; // refers to no task
    Task(const Task& other) noexcept : Task(other._state) {}
    Task(Task&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
    ~Task() {
        if (_state) _state->ReleaseHandle();
    }
    Task& operator=(const Task& other) noexcept { return *this = Task(other); }
    Task& operator=(Task&& given) noexcept {
        Task other(std::move(given));
        std::swap(_state, other._state);
        return *this;
    }

    explicit operator bool() const noexcept { return _state; }
    bool operator==(const Task& other) const noexcept { return _state == other._state; } // true for the same work

    bool HasEnded() const { return State().HasEnded(); } // with any outcome
    bool HasSucceeded() const { return State().GetStatus() == TaskState::Status::Succeeded; }
    bool HasFailed() const { return State().GetStatus() == TaskState::Status::Failed; }
    bool WasCancelled() const { return State().GetStatus() == TaskState::Status::Cancelled; }

    // Returns the exception that co_await throws. Returns null unless the task failed or was cancelled.
    const std::exception_ptr& Failure() const { return State().Failure(); }
    // Returns the same failure, or all failures if the task combines several tasks (see WhenAll).
    AggregateException AllFailures() const;
    void ThrowUnlessSucceeded() const { State().ThrowUnlessSucceeded(); }

    // `co_await task.End()` waits until the task has ended, and never throws.
    EndAwaiter End() const;
    // Blocks this thread until the task has ended. This deadlocks if the work has to continue in a context that this
    // thread pumps.
    void Wait() const { State().Wait(); }

    // Adds a handle to the state. Only coroutines and TaskCompletionSource use this.
    explicit Task(TaskState* state) noexcept : _state(state) {
        if (_state) _state->AddHandle();
    }
    TaskState& State() const {
        if (!_state) [[unlikely]]
            RaiseNoTask();
        return *_state;
    }

    class promise_type : public TaskPromise {
    public:
        promise_type() : TaskPromise(new TaskState) {}
        template<std::derived_from<Object> Self, class... Parameters>
        explicit promise_type(Self& self, Parameters&&...) : TaskPromise(new TaskState, &self) {}
        Task get_return_object() const noexcept { return Task(_state); }
        void return_void() const noexcept {}
    };

private:
    [[noreturn]] static void RaiseNoTask();

    TaskState* _state = nullptr;
};

template<class T> class [[nodiscard]] Task : public Task<> {
public:
    Task() noexcept = default;
    explicit Task(TaskStateOf<T>* state) noexcept : Task<>(state) {}

    const T& Result() const { // throws the task's failure, or InvalidOperationException while it runs
        ThrowUnlessSucceeded();
        return *State().value;
    }
    TaskStateOf<T>& State() const { return static_cast<TaskStateOf<T>&>(Task<>::State()); }

    class promise_type : public TaskPromise {
    public:
        promise_type() : TaskPromise(new TaskStateOf<T>) {}
        template<std::derived_from<Object> Self, class... Parameters>
        explicit promise_type(Self& self, Parameters&&...) : TaskPromise(new TaskStateOf<T>, &self) {}
        Task get_return_object() const noexcept { return Task(State()); }
        template<class U = T>
            requires std::constructible_from<T, U>
        void return_value(U&& value) {
            State()->value.emplace(std::forward<U>(value));
        }

    private:
        TaskStateOf<T>* State() const noexcept { return static_cast<TaskStateOf<T>*>(_state); }
    };
};

class EndAwaiter {
public:
    explicit EndAwaiter(Task<> task) : _task(std::move(task)) { _task.State(); }

    bool await_ready() const noexcept { return _task.HasEnded(); }
    bool await_suspend(std::coroutine_handle<> coroutine) noexcept { return _task.State().Suspend(_waiter, coroutine); }
    void await_resume() const noexcept {}

protected:
    Task<> _task;

private:
    Waiter _waiter;
};

class TaskAwaiter : public EndAwaiter {
public:
    using EndAwaiter::EndAwaiter;
    void await_resume() const { _task.ThrowUnlessSucceeded(); }
};

template<class T> class TaskAwaiterOf : public EndAwaiter {
public:
    using EndAwaiter::EndAwaiter;

    // Returns a copy of the value, or moves the value out if no other handle is left. A move-only value is always moved
    // out, to the first waiting coroutine.
    T await_resume() const {
        _task.ThrowUnlessSucceeded();
        auto& state = static_cast<TaskStateOf<T>&>(_task.State());
        if constexpr (std::copy_constructible<T>) {
            if (state.IsShared()) return *state.value;
        }
        return std::move(*state.value);
    }
};

inline EndAwaiter Task<>::End() const { return EndAwaiter(*this); }
inline TaskAwaiter operator co_await(Task<> task) { return TaskAwaiter(std::move(task)); }
template<class T> TaskAwaiterOf<T> operator co_await(Task<T> task) { return TaskAwaiterOf<T>(std::move(task)); }

// The result type of a callback, or T if the callback returns a Task<T>.
template<class R> struct AwaitedType {
    using Type = R;
};
template<class T> struct AwaitedType<Task<T>> {
    using Type = T;
};
template<class F, class... Args> using ResultOf = typename AwaitedType<std::invoke_result_t<F&, Args...>>::Type;

} // namespace Qz
