#include "runtime/tasks/ThreadPool.h"

#include "runtime/tasks/UnseenFailures.h"

namespace Qz {

ThreadPool::ThreadPool(int threadCount) {
    for (int i = 0; i < threadCount; ++i) _threads.emplace_back([this] { RunWork(); });
}

ThreadPool::~ThreadPool() {
    _stopping = true;
    for (size_t i = 0; i < _threads.size(); ++i) _work.Post([] {}); // wakes the threads
    for (std::thread& thread : _threads) thread.join();
}

void ThreadPool::RunWork() noexcept {
    while (!_stopping) {
        bool hasWorked = true;
        ++_busyThreads; // counted before the work leaves the queue, so that IsWorking() never misses it
        try {
            hasWorked = _work.PumpOne();
        } catch (...) {
            ReportUnseenFailure(std::current_exception());
        }
        --_busyThreads;
        if (!hasWorked) _work.WaitForWork();
    }
}

} // namespace Qz
