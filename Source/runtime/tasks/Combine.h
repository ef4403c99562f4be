#pragma once
// Tasks made of other tasks, and work that follows them.
//
//     co_await WhenAll({portraits, scores});          // ends when all have; throws the first failure in the list
//     Task<> first = co_await WhenAny({answer, delay});
//     if (first == delay) GiveUp();                   // the others continue
//
//     Task<bool> isThere = ContinueWith(list, [](Task<List> done) { return done.HasSucceeded(); });
//     Task<int> sum = RunOn(main, [a, b] { return a + b; });      // now if that context is current, else posted
//     Task<int> later = Defer(main, [a, b] { return a + b; });    // always posted
//
// A callback may return a task: the result then ends with that task.
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/tasks/Task.h"

#include <vector>

namespace Qz {

// The result ends once all tasks have ended. It fails if any of them failed, with the failures of all; otherwise it is
// cancelled if any of them was.
Task<> WhenAll(std::vector<Task<>> tasks);

// Returns the first task that ends, whatever its outcome. Throws ArgumentException if there are no tasks.
Task<Task<>> WhenAny(std::vector<Task<>> tasks);

template<class F> Task<ResultOf<F>> RunOn(SynchronizationContext& context, F work) {
    co_await SwitchTo(context);
    if constexpr (std::same_as<ResultOf<F>, std::invoke_result_t<F&>>)
        co_return work();
    else
        co_return co_await work();
}

template<class F> Task<ResultOf<F>> Defer(SynchronizationContext& context, F work) {
    co_await PostTo(context);
    if constexpr (std::same_as<ResultOf<F>, std::invoke_result_t<F&>>)
        co_return work();
    else
        co_return co_await work();
}

// Calls `callback` with the ended task, whatever its outcome, in the SynchronizationContext that is current now. If
// there is none, the thread that ends the task makes the call.
template<class T, class F> Task<ResultOf<F, Task<T>>> ContinueWith(Task<T> task, F callback) {
    co_await task.End();
    if constexpr (std::same_as<ResultOf<F, Task<T>>, std::invoke_result_t<F&, Task<T>>>)
        co_return callback(std::move(task));
    else
        co_return co_await callback(std::move(task));
}

} // namespace Qz
