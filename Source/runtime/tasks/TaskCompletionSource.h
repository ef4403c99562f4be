#pragma once
// Creates a task that is ended explicitly.
//
//     TaskCompletionSource<bool> answer;
//     button->OnClick([answer] { answer.TrySetResult(true); });
//     bool yes = co_await answer.GetTask();
//
// Waiting coroutines may continue before a Set function returns. Update your own state before calling it, and don't
// hold a lock.
//
// Copies refer to the same task. A task can end only once: after that, the Set functions throw
// InvalidOperationException, and the TrySet functions return false. If the last copy is destroyed before the task has
// ended, the coroutines that wait for the task are destroyed, too. A waiting coroutine that holds a copy itself is only
// destroyed with its context.
#include "runtime/tasks/Task.h"

namespace Qz {

class TaskSource {
public:
    TaskSource(const TaskSource& other) noexcept : _state(other._state) {
        if (_state) _state->AddSource();
    }
    TaskSource(TaskSource&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
    TaskSource& operator=(const TaskSource& other) noexcept { return *this = TaskSource(other); }
    TaskSource& operator=(TaskSource&& given) noexcept {
        TaskSource other(std::move(given));
        std::swap(_state, other._state);
        return *this;
    }
    ~TaskSource() {
        if (_state) _state->ReleaseSource();
    }

    bool TrySetFailure(std::exception_ptr failure) const;
    bool TrySetCancelled() const;
    void SetFailure(std::exception_ptr failure) const { RequireFirst(TrySetFailure(std::move(failure))); }
    void SetCancelled() const { RequireFirst(TrySetCancelled()); }
    void SetFailures(const AggregateException& failures) const; // co_await throws the first failure

protected:
    explicit TaskSource(TaskState* state) noexcept : _state(state) {}
    static void RequireFirst(bool isFirst);

    TaskState* _state;
};

template<class T = void> class TaskCompletionSource : public TaskSource {
public:
    TaskCompletionSource() : TaskSource(new TaskStateOf<T>) {}

    Task<T> GetTask() const noexcept { return Task<T>(State()); }
    bool TrySetResult(T value) const {
        if (!_state->TryClaim()) return false;
        State()->value.emplace(std::move(value));
        _state->Complete();
        return true;
    }
    void SetResult(T value) const { RequireFirst(TrySetResult(std::move(value))); }

private:
    TaskStateOf<T>* State() const noexcept { return static_cast<TaskStateOf<T>*>(_state); }
};

template<> class TaskCompletionSource<void> : public TaskSource {
public:
    TaskCompletionSource() : TaskSource(new TaskState) {}

    Task<> GetTask() const noexcept { return Task<>(_state); }
    bool TrySetResult() const;
    void SetResult() const { RequireFirst(TrySetResult()); }
};

// Returns a task that has already ended.
Task<> CompletedTask();
template<class T> Task<std::decay_t<T>> CompletedTask(T&& value) {
    TaskCompletionSource<std::decay_t<T>> source;
    source.SetResult(std::forward<T>(value));
    return source.GetTask();
}
template<class T = void> Task<T> FailedTask(std::exception_ptr failure) {
    TaskCompletionSource<T> source;
    source.SetFailure(std::move(failure));
    return source.GetTask();
}

} // namespace Qz
