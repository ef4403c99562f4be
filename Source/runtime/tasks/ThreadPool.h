#pragma once
// A few threads for slow work that would hold up other threads.
//
//     ThreadPool pool(4);
//     Task<Image> image = pool.Run([bytes] { return Decode(bytes); });
//     co_await SwitchTo(pool.Context());     // the rest of this coroutine runs on the pool,
//                                            // and continues there after its waits
//
// Its destructor waits for the work that is running, and drops the rest.
#include "runtime/tasks/Combine.h"

#include <thread>

namespace Qz {

class ThreadPool {
public:
    explicit ThreadPool(int threadCount);
    ~ThreadPool();

    template<class F> auto Run(F work) { return Defer(_work, std::move(work)); }
    SynchronizationContext& Context() noexcept { return _work; }
    // Whether any work is running or queued. Once this is false, the tasks that Run returned have ended.
    bool IsWorking() const noexcept { return _work.HasWork() || _busyThreads != 0; }

private:
    void RunWork() noexcept;

    SynchronizationContext _work;
    std::atomic<bool> _stopping = false;
    std::atomic<int> _busyThreads = 0;
    std::vector<std::thread> _threads;
};

} // namespace Qz
