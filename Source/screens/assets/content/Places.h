#pragma once
// Limits how many coroutines work at the same time. The others wait, and the next one begins as soon as any has ended.
//
//     Places _connections{4};
//     const Places::Place place = co_await _connections.Take();     // until the coroutine ends, however it ends
//
//     _connections.Close();                                         // cancels all that wait for a place, now and later
#include "content/Names.h"
#include "runtime/Exception.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <deque>

namespace Brackwen::Client {

class Places { // must outlive its Place objects
public:
    class Place {
    public:
        explicit Place(Places& places) : _places(&places) {}
        Place(Place&& other) noexcept : _places(std::exchange(other._places, nullptr)) {}
        ~Place() {
            if (_places) _places->GiveBack();
        }

    private:
        Places* _places;
    };

    explicit Places(int32_t count) : _free(count) {}

    Task<Place> Take() {
        if (_isClosed) throw OperationCanceledException();
        if (_free > 0) {
            --_free;
        } else {
            _waiting.emplace_back();
            co_await _waiting.back().GetTask(); // takes over the place that became free
        }
        co_return Place(*this);
    }
    void Close() {
        _isClosed = true;
        for (const TaskCompletionSource<>& waiting : std::exchange(_waiting, {})) waiting.SetCancelled();
    }

private:
    void GiveBack() {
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
