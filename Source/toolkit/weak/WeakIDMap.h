#pragma once
// Assigns compact ids to objects without keeping them alive.
//
//     WeakIDMap<IEventPublisher> publishers;
//     uint32_t id = publishers.GetOrCreateID(RefTo(this));
//     if (Ref<IEventPublisher> publisher = publishers.TryGetRef(id)) …   // null if it was destroyed or removed
//     publishers.Remove(id);
//
// An id is never 0. It consists of the index of a reusable slot and the number of times that the slot was freed, so
// that an outdated id doesn't refer to the slot's next object. In a destructor, pass WeakTo(this) instead of
// RefTo(this).
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::Core {

// The ids of a WeakIDMap, stored without gaps. The map stores its objects at the same positions.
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

    uint32_t CreateID();                // appends a new id that uses the lowest free slot; grows if full
    uint32_t CreateIDIn(uint32_t slot); // appends a new id that uses a given free slot
    uint32_t Free(int32_t position);    // frees and returns the id's slot; the last id moves to `position`

private:
    // The low half of a slot is the position of its id plus 1, or 0 if the slot is free. The high half counts how often
    // the slot was freed.
    std::vector<uint32_t> _slots;
    std::vector<uint32_t> _ids; // by position
    uint32_t _lowestFree = 0;   // no slot below this one is free
};

template<class T> class WeakIDMap {
public:
    static constexpr uint32_t InvalidID = 0;

    explicit WeakIDMap(int32_t capacity = 4) : _slots(capacity) {}

    uint32_t GetOrCreateID(const WeakRef<T>& object) {
        if (uint32_t id = TryGetID(object)) return id;
        if (!object.IsAlive()) throw ArgumentNullException("obj");
        const int32_t freed = _slots.IsFull() ? Compact() : IDSlots::cNone;
        const uint32_t id = freed == IDSlots::cNone ? _slots.CreateID() : _slots.CreateIDIn(freed);
        _objects.push_back(object);
        _ids.Add(object, id);
        return id;
    }

    // Returns the object's id, or InvalidID.
    uint32_t TryGetID(const WeakRef<T>& object) const {
        const uint32_t* id = _ids.Find(object);
        return id ? *id : InvalidID;
    }
    // Returns the object, or null.
    Ref<T> TryGetRef(uint32_t id) const {
        const int32_t position = _slots.PositionOf(id);
        return position == IDSlots::cNone ? Ref<T>() : _objects[position].Lock();
    }

    // Both overloads return whether there was an id to remove.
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
    std::vector<WeakRef<T>> _objects; // by position; a WeakRef prevents its object's address from being reused
    Dictionary<WeakRef<T>, uint32_t> _ids;
};

} // namespace Qz::Core
