#pragma once
// Functions that combine tasks, continue after a task, or run work in a given context.
//
//     co_await WhenAll({portraits, scores});          // waits for both; throws the first failure in the list
//     Task<> first = co_await WhenAny({answer, delay});
//     if (first == delay) GiveUp();                   // `answer` continues to run
//
//     Task<bool> isThere = ContinueWith(list, [](Task<List> done) { return done.HasSucceeded(); });
//     Task<int> sum = RunOn(main, [a, b] { return a + b; });      // immediately if main is current, else posted
//     Task<int> later = Defer(main, [a, b] { return a + b; });    // always posted
//
// If a callback returns a task, the resulting task ends together with it.
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/tasks/Task.h"

#include <vector>

namespace Qz {

// Returns a task that ends once all tasks have ended. It fails with the failures of all tasks if any of them failed.
// Otherwise, it is cancelled if any of them was cancelled.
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

// Calls `callback` with the task once it has ended, whatever its outcome. The callback runs in the
// SynchronizationContext that is current now. If there is none, it runs on the thread that ends the task.
template<class T, class F> Task<ResultOf<F, Task<T>>> ContinueWith(Task<T> task, F callback) {
    co_await task.End();
    if constexpr (std::same_as<ResultOf<F, Task<T>>, std::invoke_result_t<F&, Task<T>>>)
        co_return callback(std::move(task));
    else
        co_return co_await callback(std::move(task));
}

} // namespace Qz
