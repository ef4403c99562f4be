#pragma once
// A thread pool for slow work that would block other threads.
//
//     ThreadPool pool(4);
//     Task<Image> image = pool.Run([bytes] { return Decode(bytes); });
//     co_await SwitchTo(pool.Context());     // the rest of this coroutine runs on the pool,
//                                            // and continues there after its waits
//
// The destructor waits for running work, and drops queued work.
#include "runtime/tasks/Combine.h"

#include <thread>

namespace Qz {

class ThreadPool {
public:
    explicit ThreadPool(int threadCount);
    ~ThreadPool();

    template<class F> auto Run(F work) { return Defer(_work, std::move(work)); }
    SynchronizationContext& Context() noexcept { return _work; }
    // Returns whether any work is running or queued. Once this is false, all tasks returned by Run have ended.
    bool IsWorking() const noexcept { return _work.HasWork() || _busyThreads != 0; }

private:
    void RunWork() noexcept;

    SynchronizationContext _work;
    std::atomic<bool> _stopping = false;
    std::atomic<int> _busyThreads = 0;
    std::vector<std::thread> _threads;
};

} // namespace Qz
