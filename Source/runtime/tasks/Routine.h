#pragma once
// A coroutine that spans several frames. A RoutineHost checks once per frame whether it can continue.
//
//     Routine ShowEntries(Ref<Panel> panel, Task<List> list) {   // parameters by value
//         List entries = co_await list;                          // waits for a task; checks it once per frame
//         co_await NextFrame();
//         for (const Entry& entry : entries) {
//             panel->Show(entry);
//             co_await TimeSpan::FromSeconds(0.5);               // measured by the host's clock
//         }
//         co_await FadeOut(panel);                               // runs another routine to its end
//     }
//     host.Start(ShowEntries(panel, list), panel);
//
// A routine does nothing until it is started. If it throws, the exception propagates to the routine that waits for it.
//
// A routine that is a member function keeps its object alive if the class satisfies KeptByRoutines. All parts of a
// scene do, because they may be removed from the scene while the routine waits. Such an object must start its routines
// on a host instead of owning them. Otherwise, neither would ever be destroyed.
#include "runtime/tasks/Task.h"
#include "runtime/time/TimeSpan.h"

namespace Qz {

class IClock;

// The conditions for resuming a routine. It continues once all of them are met.
struct RoutineWait {
    bool isForFrameEnd = false;
    TimeSpan until = TimeSpan::MinValue;
    Task<> task = {};
};

inline RoutineWait NextFrame() noexcept { return {}; }
inline RoutineWait EndOfFrame() noexcept { return {.isForFrameEnd = true}; }

// The state that a started routine shares with the routines it waits for. `next` is the coroutine that continues after
// `wait`.
struct RoutineProgress {
    const IClock& clock;
    std::coroutine_handle<> next;
    RoutineWait wait = {};
};

class Routine {
public:
    class promise_type;

    Routine(Routine&& other) noexcept : _coroutine(std::exchange(other._coroutine, nullptr)) {}
    Routine& operator=(Routine&& given) noexcept {
        Routine other(std::move(given));
        std::swap(_coroutine, other._coroutine);
        return *this;
    }
    ~Routine() {
        if (_coroutine) _coroutine.destroy();
    }

    // Returns the coroutine to resume. When the routine ends, `caller` continues.
    std::coroutine_handle<> Prepare(RoutineProgress& progress, std::coroutine_handle<> caller = nullptr) noexcept;
    bool HasEnded() const noexcept { return _coroutine.done(); }
    const std::exception_ptr& Failure() const noexcept;

private:
    explicit Routine(std::coroutine_handle<promise_type> coroutine) noexcept : _coroutine(coroutine) {}

    std::coroutine_handle<promise_type> _coroutine;
};

// Satisfied by classes derived from Object that declare `static constexpr bool cIsKeptByRoutines = true`.
template<class T>
concept KeptByRoutines = requires { requires T::cIsKeptByRoutines; };

class Routine::promise_type {
public:
    promise_type() = default;
    template<KeptByRoutines T, class... Arguments>
    explicit promise_type(T& object, Arguments&...) : _keptObject(RefTo(ObjectOf(&object))) {}

    Routine get_return_object() noexcept { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() noexcept { _failure = std::current_exception(); }

    struct ResumeCaller {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> coroutine) const noexcept {
            return coroutine.promise()._caller;
        }
        void await_resume() const noexcept {}
    };
    ResumeCaller final_suspend() const noexcept { return {}; }

    struct Pause {
        RoutineProgress& progress;

        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<> coroutine) const noexcept { progress.next = coroutine; }
        void await_resume() const noexcept {}
    };
    Pause await_transform(RoutineWait wait) noexcept {
        _progress->wait = std::move(wait);
        return {*_progress};
    }
    Pause await_transform(TimeSpan span);

    template<class Awaiter> struct TaskPause : Awaiter {
        RoutineProgress& progress;

        void await_suspend(std::coroutine_handle<> coroutine) const noexcept {
            progress.wait = {.task = this->_task};
            progress.next = coroutine;
        }
    };
    template<class T> auto await_transform(Task<T> task) {
        return TaskPause<decltype(operator co_await(task))>{operator co_await(std::move(task)), *_progress};
    }

    struct Call {
        Routine routine;
        RoutineProgress& progress;

        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<> caller) noexcept {
            return routine.Prepare(progress, caller);
        }
        void await_resume() const {
            if (routine.Failure()) std::rethrow_exception(routine.Failure());
        }
    };
    Call await_transform(Routine routine) noexcept { return {std::move(routine), *_progress}; }

private:
    friend class Routine;

    Ref<Object> _keptObject; // the object of this member function; null unless its class is KeptByRoutines
    RoutineProgress* _progress = nullptr;
    std::coroutine_handle<> _caller;
    std::exception_ptr _failure;
};

} // namespace Qz
