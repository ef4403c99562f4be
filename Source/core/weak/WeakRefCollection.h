#pragma once
// A list whose elements may die, such as weak references. Dead elements are removed automatically, but not immediately.
//
//     Ref<WeakRefCollection<WeakRef<Player>>> players = New<WeakRefCollection<WeakRef<Player>>>();
//     players->Add(player, removalToken);          // invoking the token removes the player
//     players->ForEach([](const WeakRef<Player>& each) { … });
//
// Elements must be copyable and have `IsAlive()`. The list may be modified during ForEach, and its owner may even
// release it. Elements removed during the loop are skipped, and added elements aren't visited.
#include "core/weak/WeakToken.h"

#include <algorithm>
#include <map>
#include <vector>

namespace Qz::Core {

template<class T> class WeakRefCollection : public Object {
public:
    int32_t Count() {
        RemoveDeadEntries();
        return static_cast<int32_t>(_items.size());
    }

    void Add(T item, const Ref<WeakToken>& removalToken = {}) {
        // Dead elements are only removed when the list has doubled in size, because scanning thousands of elements for
        // each addition would take too long.
        if (_items.size() >= _removeDeadAt) {
            RemoveDeadEntries();
            _removeDeadAt = std::max(cFew, _items.size() * 2);
        }
        const int64_t id = ++_lastID;
        _items.emplace_hint(_items.end(), id, std::move(item));
        if (removalToken) removalToken->Add({this, [id](WeakRefCollection& self) { self._items.extract(id); }});
    }

    bool Contains(const T& item) {
        RemoveDeadEntries();
        return std::any_of(_items.begin(), _items.end(), [&](const auto& entry) { return entry.second == item; });
    }
    // Removes the first element that is equal to `item`.
    bool Remove(const T& item) {
        return RemoveFirst([&](const T& each) { return each == item; });
    }
    template<class Condition> bool RemoveFirst(const Condition& condition) { return RemoveUpTo(1, condition) == 1; }
    template<class Condition> int32_t RemoveAll(const Condition& condition) { return RemoveUpTo(SIZE_MAX, condition); }
    void Clear() { const Items cleared = std::exchange(_items, {}); }

    template<class Action> void ForEach(const Action& action) {
        Ref<WeakRefCollection> keepAlive = RefTo(this);
        RemoveDeadEntries();
        const int64_t last = _lastID;
        for (auto next = _items.begin(); next != _items.end() && next->first <= last;) {
            const int64_t id = next->first;
            T item = next->second;
            action(item);
            next = _items.upper_bound(id);
        }
    }

    // Like ForEach, but removes each element before passing it to the action. If the action throws, the element is put
    // back in its place.
    template<class Action> void Drain(const Action& action) {
        Ref<WeakRefCollection> keepAlive = RefTo(this);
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
    using Items = std::map<int64_t, T>; // keyed by ids, which increase with each addition

    void RemoveDeadEntries() {
        if (_deaths.SomethingDied()) RemoveMatches([](const T& item) { return !item.IsAlive(); }, SIZE_MAX);
    }
    template<class Condition> int32_t RemoveUpTo(size_t max, const Condition& condition) {
        RemoveDeadEntries();
        return RemoveMatches(condition, max);
    }

    template<class Condition> int32_t RemoveMatches(const Condition& condition, size_t max) {
        Items removed; // destroyed last, because destructors may use this list
        for (auto next = _items.begin(); next != _items.end() && removed.size() < max;) {
            const auto each = next++;
            if (condition(std::as_const(each->second))) removed.insert(_items.extract(each));
        }
        return static_cast<int32_t>(removed.size());
    }

    Items _items;
    int64_t _lastID = 0;
    DeathWatch _deaths;
    static constexpr size_t cFew = 16;
    size_t _removeDeadAt = cFew;
};

// A list of callbacks with any signature.
class WeakHandlers final : public WeakRefCollection<WeakHandler> {};

} // namespace Qz::Core
