#pragma once
// Limits how many coroutines work at the same time. The others wait, and continue in the order of their requests.
//
//     AsyncSemaphore _connections{4};
//     const AsyncSemaphore::Permit permit = co_await _connections.Acquire();    // released by its destructor
//
//     _connections.Close();                                  // cancels all waiting and later calls of Acquire
#include "content/Names.h"
#include "runtime/Exception.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <deque>

namespace Brackwen::Client {

class AsyncSemaphore { // must outlive its Permit objects
public:
    class Permit {
    public:
        explicit Permit(AsyncSemaphore& semaphore) : _semaphore(&semaphore) {}
        Permit(Permit&& other) noexcept : _semaphore(std::exchange(other._semaphore, nullptr)) {}
        ~Permit() {
            if (_semaphore) _semaphore->Release();
        }

    private:
        AsyncSemaphore* _semaphore;
    };

    explicit AsyncSemaphore(int32_t count) : _free(count) {}

    Task<Permit> Acquire() {
        if (_isClosed) throw OperationCanceledException();
        if (_free > 0) {
            --_free;
        } else {
            _waiting.emplace_back();
            co_await _waiting.back().GetTask(); // continues with a permit that another coroutine has released
        }
        co_return Permit(*this);
    }
    void Close() {
        _isClosed = true;
        for (const TaskCompletionSource<>& waiting : std::exchange(_waiting, {})) waiting.SetCancelled();
    }

private:
    void Release() {
        if (_waiting.empty()) {
            ++_free;
            return;
        }
        const TaskCompletionSource<> next = std::move(_waiting.front());
        _waiting.pop_front();
        next.SetResult();
    }

    int32_t _free;
    bool _isClosed = false;
    std::deque<TaskCompletionSource<>> _waiting;
};

} // namespace Brackwen::Client
