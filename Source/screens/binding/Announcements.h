#pragma once
// What has changed and is still to be told, each thing once, however often it changed.
//
//     Announcements<std::string> _changed;
//     if (_changed.Add("Coins")) AskForDelivery();
//     _changed.Deliver([&](const std::string& name) { PropertyChanged.Raise(*this, name); });
//
// What is added while a delivery runs is told in the same one, unless that has told it already: then it waits for the
// next. All are told, whatever fails; the first failure is raised at the end.
#include "screens/binding/FirstFailure.h"

#include <algorithm>
#include <vector>

namespace Brackwen::Client {

template<class T> class Announcements {
public:
    bool IsEmpty() const noexcept { return _waiting.empty(); }

    // Gives false if it is waiting already.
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
            const T item = told.back(); // which may be told anew from within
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
