#pragma once
// Lets only so many work at the same time. The others wait, and the next one begins as soon as any has ended.
//
//     Places _connections{4};
//     const Places::Place place = co_await _connections.Take();     // until its holder ends, however that ends
//
//     _connections.Close();                                         // who waits for a place is cancelled, now and later
#include "content/Names.h"
#include "runtime/Exception.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <deque>

namespace Brackwen::Client {

class Places { // outlives all who have one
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
            co_await _waiting.back().GetTask(); // and gets the place of whoever ended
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
