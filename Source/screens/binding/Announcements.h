#pragma once
// Collects changed items until they are delivered. Each item is delivered once, no matter how often it has changed.
//
//     Announcements<std::string> _changed;
//     if (_changed.Add("Coins")) RequestDispatch();
//     _changed.Deliver([&](const std::string& name) { PropertyChanged.Raise(*this, name); });
//
// Items that are added during a delivery are part of it. If an item is added again after it was delivered, it waits for
// the next delivery. If `notify` throws, the remaining items are still delivered, and the first exception is rethrown
// at the end.
#include "screens/binding/FirstFailure.h"

#include <algorithm>
#include <vector>

namespace Brackwen::Client {

template<class T> class Announcements {
public:
    bool IsEmpty() const noexcept { return _waiting.empty(); }

    // Returns false if the item is already waiting.
    bool Add(const T& item) {
        if (Contains(_waiting, item)) return false;
        _waiting.push_back(item);
        return true;
    }

    template<class Notify> void Deliver(const Notify& notify) {
        FirstFailure failure;
        std::vector<T> delivered;
        for (size_t next = 0; next < _waiting.size();) {
            if (Contains(delivered, _waiting[next])) {
                ++next;
                continue;
            }
            delivered.push_back(std::move(_waiting[next]));
            _waiting.erase(_waiting.begin() + static_cast<ptrdiff_t>(next));
            const T item = delivered.back(); // a copy, because `notify` may add the same item again
            failure.Try([&] { notify(item); });
        }
        failure.Raise();
    }

private:
    static bool Contains(const std::vector<T>& items, const T& item) {
        return std::find(items.begin(), items.end(), item) != items.end();
    }

    std::vector<T> _waiting;
};

} // namespace Brackwen::Client
