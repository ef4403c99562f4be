#pragma once
// A list whose elements may die, and drop out of it some time after they did.
//
//     Ref<WeakRefCollection<WeakRef<Player>>> players = New<WeakRefCollection<WeakRef<Player>>>();
//     players->Add(player, removalToken);          // until the token is invoked; without one, until it is removed
//     players->ForEach([](const WeakRef<Player>& each) { … });
//
// An element is anything that can be copied and has `IsAlive()`. The list may be changed, and dropped, while it is
// walked: the walk leaves out what was removed, and doesn't come to what was added.
#include "core/weak/WeakToken.h"

#include <algorithm>
#include <vector>

namespace Qz::Core {

template<class T> class WeakRefCollection : public Object {
public:
    int32_t Count() {
        DropDead();
        return static_cast<int32_t>(_entries.size());
    }

    void Add(T item, const Ref<WeakToken>& removalToken = {}) {
        DropDead();
        const int64_t id = ++_lastID;
        _entries.push_back({id, std::move(item)});
        if (!removalToken) return;
        removalToken->Add({this, [id](WeakRefCollection& self) {
                               self.Take([id](const Entry& entry) { return entry.id == id; }, 1);
                           }});
    }

    bool Contains(const T& item) {
        DropDead();
        return std::any_of(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.item == item; });
    }
    // The first that is equal.
    bool Remove(const T& item) {
        return RemoveFirst([&](const T& each) { return each == item; });
    }
    template<class Condition> bool RemoveFirst(const Condition& condition) { return RemoveUpTo(1, condition) == 1; }
    template<class Condition> int32_t RemoveAll(const Condition& condition) { return RemoveUpTo(SIZE_MAX, condition); }
    void Clear() { std::vector<Entry>().swap(_entries); }

    template<class Action> void ForEach(const Action& action) {
        Ref<WeakRefCollection> during = RefTo(this);
        DropDead();
        const int64_t last = _lastID;
        for (int64_t id = 1; id <= last; ++id) {
            auto next = From(id);
            if (next == _entries.end() || next->id > last) return;
            id = next->id;
            T item = next->item;
            action(item);
        }
    }

    // The same, but each element is removed before its turn. One whose action fails comes back to its place.
    template<class Action> void Drain(const Action& action) {
        Ref<WeakRefCollection> during = RefTo(this);
        const int64_t last = _lastID;
        while (!_entries.empty() && _entries.front().id <= last) {
            Entry entry = std::move(_entries.front());
            _entries.erase(_entries.begin());
            try {
                action(entry.item);
            } catch (...) {
                _entries.insert(From(entry.id), std::move(entry));
                throw;
            }
        }
    }

private:
    struct Entry {
        int64_t id; // ascending
        T item;
    };

    auto From(int64_t id) {
        return std::partition_point(_entries.begin(), _entries.end(),
                                    [&](const Entry& entry) { return entry.id < id; });
    }

    void DropDead() {
        if (_deaths.SomethingDied()) Take([](const Entry& entry) { return !entry.item.IsAlive(); }, SIZE_MAX);
    }
    template<class Condition> int32_t RemoveUpTo(size_t most, const Condition& condition) {
        DropDead();
        return Take([&](const Entry& entry) { return condition(entry.item); }, most);
    }

    template<class Condition> int32_t Take(const Condition& condition, size_t most) {
        std::vector<Entry> taken; // dies last: what dies with it may use this list
        size_t kept = 0;
        for (Entry& entry : _entries) {
            if (taken.size() < most && condition(entry))
                taken.push_back(std::move(entry));
            else if (Entry& to = _entries[kept++]; &to != &entry)
                to = std::move(entry);
        }
        _entries.erase(_entries.begin() + kept, _entries.end());
        return static_cast<int32_t>(taken.size());
    }

    std::vector<Entry> _entries;
    int64_t _lastID = 0;
    DeathWatch _deaths;
};

// Callbacks of any signature.
class WeakHandlers final : public WeakRefCollection<WeakHandler> {};

} // namespace Qz::Core
