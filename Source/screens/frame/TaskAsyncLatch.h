#pragma once
// Provides a task that ends when a counter reaches zero.
//
//     auto loading = New<TaskAsyncLatch>(2);
//     music->OnLoaded([loading] { loading->DecrementCounter(); });        // the same for the pictures
//     co_await loading->GetTask();
//
// Any thread may change the counter.
#include "runtime/objects/Ref.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Qz::DeferredClient {

class TaskAsyncLatch final : public Object {
public:
    explicit TaskAsyncLatch(int32_t counter);

    // Once the counter has reached zero, it stays there: the Try functions return false, and the others throw
    // InvalidOperationException.
    void IncrementCounter();
    bool TryIncrementCounter();
    void DecrementCounter();
    bool TryDecrementCounter();

    Task<> GetTask() const { return _completion.GetTask(); }

private:
    bool TryChangeCounter(int32_t change);

    TaskCompletionSource<> _completion;
    std::atomic<int32_t> _counter;
};

} // namespace Qz::DeferredClient
