#pragma once
// A list whose elements may die, such as weak references. Dead elements are removed some time later.
//
//     Ref<WeakRefCollection<WeakRef<Player>>> players = New<WeakRefCollection<WeakRef<Player>>>();
//     players->Add(player, removalToken);          // until the token is invoked; without one, until it is removed
//     players->ForEach([](const WeakRef<Player>& each) { … });
//
// An element is anything that can be copied and has `IsAlive()`. The list may be changed, and even destroyed, while a
// loop runs over it: the loop skips elements that were removed, and doesn't reach those that were added.
#include "core/weak/WeakToken.h"

#include <algorithm>
#include <map>
#include <vector>

namespace Qz::Core {

template<class T> class WeakRefCollection : public Object {
public:
    int32_t Count() {
        DropDead();
        return static_cast<int32_t>(_items.size());
    }

    void Add(T item, const Ref<WeakToken>& removalToken = {}) {
        // Dead elements are only searched for when the list has doubled: with thousands of elements, searching at each
        // addition would take too long.
        if (_items.size() >= _dropDeadAt) {
            DropDead();
            _dropDeadAt = std::max(cFew, _items.size() * 2);
        }
        const int64_t id = ++_lastID;
        _items.emplace_hint(_items.end(), id, std::move(item));
        if (removalToken) removalToken->Add({this, [id](WeakRefCollection& self) { self._items.extract(id); }});
    }

    bool Contains(const T& item) {
        DropDead();
        return std::any_of(_items.begin(), _items.end(), [&](const auto& entry) { return entry.second == item; });
    }
    // Removes the first element that is equal to the item.
    bool Remove(const T& item) {
        return RemoveFirst([&](const T& each) { return each == item; });
    }
    template<class Condition> bool RemoveFirst(const Condition& condition) { return RemoveUpTo(1, condition) == 1; }
    template<class Condition> int32_t RemoveAll(const Condition& condition) { return RemoveUpTo(SIZE_MAX, condition); }
    void Clear() { const Items cleared = std::exchange(_items, {}); }

    template<class Action> void ForEach(const Action& action) {
        Ref<WeakRefCollection> during = RefTo(this);
        DropDead();
        const int64_t last = _lastID;
        for (auto next = _items.begin(); next != _items.end() && next->first <= last;) {
            const int64_t id = next->first;
            T item = next->second;
            action(item);
            next = _items.upper_bound(id);
        }
    }

    // Like ForEach, but removes each element before it calls the action with it. If the action throws, the element is
    // put back in its place.
    template<class Action> void Drain(const Action& action) {
        Ref<WeakRefCollection> during = RefTo(this);
        const int64_t last = _lastID;
        while (!_items.empty() && _items.begin()->first <= last) {
            auto entry = _items.extract(_items.begin());
            try {
                action(entry.mapped());
            } catch (...) {
                _items.insert(std::move(entry));
                throw;
            }
        }
    }

private:
    using Items = std::map<int64_t, T>; // the keys are ids, in the order of addition

    void DropDead() {
        if (_deaths.SomethingDied()) Take([](const T& item) { return !item.IsAlive(); }, SIZE_MAX);
    }
    template<class Condition> int32_t RemoveUpTo(size_t max, const Condition& condition) {
        DropDead();
        return Take(condition, max);
    }

    template<class Condition> int32_t Take(const Condition& condition, size_t max) {
        Items taken; // destroyed last, because destructors may use this list
        for (auto next = _items.begin(); next != _items.end() && taken.size() < max;) {
            const auto each = next++;
            if (condition(std::as_const(each->second))) taken.insert(_items.extract(each));
        }
        return static_cast<int32_t>(taken.size());
    }

    Items _items;
    int64_t _lastID = 0;
    DeathWatch _deaths;
    static constexpr size_t cFew = 16;
    size_t _dropDeadAt = cFew;
};

// Callbacks of any signature.
class WeakHandlers final : public WeakRefCollection<WeakHandler> {};

} // namespace Qz::Core
