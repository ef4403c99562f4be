#pragma once
// Assigns compact ids to objects without keeping them alive.
//
//     WeakIDMap<IEventPublisher> publishers;
//     uint32_t id = publishers.GetOrCreateID(RefTo(this));
//     if (Ref<IEventPublisher> publisher = publishers.TryGetRef(id)) …   // null once it is destroyed or removed
//     publishers.Remove(id);
//
// An id is never 0. It contains a slot, which is reused, and the number of times that the slot was freed, so an old id
// doesn't find the slot's next object. In a destructor, pass WeakTo(this).
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::Core {

// The ids of a map, stored without gaps. The map stores its objects at the same positions.
class IDSlots {
public:
    static constexpr uint32_t cIndexMask = 0x0000FFFF;
    static constexpr uint32_t cVersionShift = 16;
    static constexpr int32_t cNone = -1;

    explicit IDSlots(int32_t capacity);

    int32_t Count() const { return static_cast<int32_t>(_ids.size()); }
    bool IsFull() const { return _ids.size() == _slots.size(); }
    uint32_t IDAt(int32_t position) const { return _ids[position]; }
    int32_t PositionOf(uint32_t id) const; // cNone if there is no such id

    uint32_t Issue();                // returns a new id in the lowest free slot, at a new last position; grows if full
    uint32_t IssueIn(uint32_t slot); // the same in a certain slot, which must be free
    uint32_t Free(int32_t position); // frees the id's slot and returns it; the last id moves to the position

private:
    // A slot's low half is its id's position + 1, or 0 when it is free; the high half counts how often it was freed.
    std::vector<uint32_t> _slots;
    std::vector<uint32_t> _ids; // by position
    uint32_t _lowestFree = 0;   // no slot below is free
};

template<class T> class WeakIDMap {
public:
    static constexpr uint32_t InvalidID = 0;

    explicit WeakIDMap(int32_t capacity = 4) : _slots(capacity) {}

    uint32_t GetOrCreateID(const WeakRef<T>& object) {
        if (uint32_t id = TryGetID(object)) return id;
        if (!object.IsAlive()) throw ArgumentNullException("obj");
        const int32_t freed = _slots.IsFull() ? Compact() : IDSlots::cNone;
        const uint32_t id = freed == IDSlots::cNone ? _slots.Issue() : _slots.IssueIn(freed);
        _objects.push_back(object);
        _ids.Add(object, id);
        return id;
    }

    // The object's id, or InvalidID.
    uint32_t TryGetID(const WeakRef<T>& object) const {
        const uint32_t* id = _ids.Find(object);
        return id ? *id : InvalidID;
    }
    // The object, or an empty Ref.
    Ref<T> TryGetRef(uint32_t id) const {
        const int32_t position = _slots.PositionOf(id);
        return position == IDSlots::cNone ? Ref<T>() : _objects[position].Lock();
    }

    // Both return whether there was an id to remove.
    bool Remove(const WeakRef<T>& object) { return Remove(TryGetID(object)); }
    bool Remove(uint32_t id) {
        const int32_t position = _slots.PositionOf(id);
        if (position == IDSlots::cNone) return false;
        Free(position);
        return true;
    }

    template<class Action> void ForEachAlive(const Action& action) const {
        for (size_t position = 0; position < _objects.size(); ++position)
            if (Ref<T> object = _objects[position].Lock()) action(object);
    }

private:
    uint32_t Free(int32_t position) {
        _ids.Remove(_objects[position]);
        std::swap(_objects[position], _objects.back());
        _objects.pop_back();
        return _slots.Free(position);
    }

    // Removes destroyed objects. Returns the slot that was freed last, or cNone.
    int32_t Compact() {
        int32_t slot = IDSlots::cNone;
        for (int32_t position = _slots.Count() - 1; position >= 0; --position)
            if (!_objects[position].IsAlive()) slot = static_cast<int32_t>(Free(position));
        return slot;
    }

    IDSlots _slots;
    std::vector<WeakRef<T>> _objects; // by position. Each keeps its object's address in use, so no other object gets it
    Dictionary<WeakRef<T>, uint32_t> _ids;
};

} // namespace Qz::Core
