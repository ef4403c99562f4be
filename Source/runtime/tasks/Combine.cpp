#include "runtime/tasks/Combine.h"

#include "runtime/Exception.h"
#include "runtime/tasks/AggregateException.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <algorithm>

namespace Qz {

namespace {

Task<> EndWhenAllHaveEnded(std::vector<Task<>> tasks, TaskCompletionSource<> all) {
    // All tasks are already running, so waiting for them one after the other takes no longer than the slowest task.
    for (const Task<>& task : tasks) co_await task.End();
    std::vector<std::exception_ptr> failures;
    for (const Task<>& task : tasks) {
        if (!task.HasFailed()) continue;
        const AggregateException taskFailures = task.AllFailures();
        failures.insert(failures.end(), taskFailures.Failures().begin(), taskFailures.Failures().end());
    }
    if (!failures.empty())
        all.SetFailures(AggregateException(std::move(failures)));
    else if (std::ranges::any_of(tasks, &Task<>::WasCancelled))
        all.SetCancelled();
    else
        all.SetResult();
}

void RequireTasks(const std::vector<Task<>>& tasks) {
    if (std::ranges::find(tasks, Task<>()) != tasks.end())
        throw ArgumentException("A task in the list is null.", "tasks");
}

Task<> SetFirstWhenEnded(Task<> task, TaskCompletionSource<Task<>> first) {
    co_await task.End();
    first.TrySetResult(std::move(task));
}

} // namespace

Task<> WhenAll(std::vector<Task<>> tasks) {
    RequireTasks(tasks);
    TaskCompletionSource<> all;
    Task<> ended = all.GetTask();
    (void)EndWhenAllHaveEnded(std::move(tasks), std::move(all));
    return ended;
}

Task<Task<>> WhenAny(std::vector<Task<>> tasks) {
    if (tasks.empty()) throw ArgumentException("The list of tasks is empty.", "tasks");
    RequireTasks(tasks);
    TaskCompletionSource<Task<>> first;
    for (Task<>& task : tasks) (void)SetFirstWhenEnded(std::move(task), first);
    return first.GetTask();
}

} // namespace Qz
