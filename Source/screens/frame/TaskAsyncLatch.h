#pragma once
// A task that ends when a counter has reached zero.
//
//     auto loading = New<TaskAsyncLatch>(2);
//     music->OnLoaded([loading] { loading->DecrementCounter(); });        // and so do the pictures
//     co_await loading->GetTask();
//
// Any thread may count.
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
    bool TryCount(int32_t change);

    TaskCompletionSource<> _completion;
    std::atomic<int32_t> _counter;
};

} // namespace Qz::DeferredClient
