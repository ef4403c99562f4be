#pragma once
// Collects changes until they are delivered. Each item is delivered once, however often it changed.
//
//     Announcements<std::string> _changed;
//     if (_changed.Add("Coins")) AskForDelivery();
//     _changed.Deliver([&](const std::string& name) { PropertyChanged.Raise(*this, name); });
//
// Items that are added during a delivery are part of it. An item that it has already delivered waits for the next
// delivery. If `tell` throws, the remaining items are still delivered, and the first exception is rethrown at the end.
#include "screens/binding/FirstFailure.h"

#include <algorithm>
#include <vector>

namespace Brackwen::Client {

template<class T> class Announcements {
public:
    bool IsEmpty() const noexcept { return _waiting.empty(); }

    // Returns false if the item is already waiting.
    bool Add(const T& item) {
        if (Holds(_waiting, item)) return false;
        _waiting.push_back(item);
        return true;
    }

    template<class Tell> void Deliver(const Tell& tell) {
        FirstFailure failure;
        std::vector<T> told;
        for (size_t next = 0; next < _waiting.size();) {
            if (Holds(told, _waiting[next])) {
                ++next;
                continue;
            }
            told.push_back(std::move(_waiting[next]));
            _waiting.erase(_waiting.begin() + static_cast<ptrdiff_t>(next));
            const T item = told.back(); // a copy, because `tell` may add the same again
            failure.Try([&] { tell(item); });
        }
        failure.Raise();
    }

private:
    static bool Holds(const std::vector<T>& items, const T& item) {
        return std::find(items.begin(), items.end(), item) != items.end();
    }

    std::vector<T> _waiting;
};

} // namespace Brackwen::Client
