#pragma once
// An event with a payload of any type. Publishers send events to subscribers through a dispatcher.
//
//     struct LevelUpEvent {                       // a payload: any struct, or a Ref to an object
//         int32_t Level;
//         static void Describe(DescriptionOf<LevelUpEvent>& type);
//     };
//     PublishGlobal(dispatcher, LevelUpEvent{5});                     // creates and publishes an event (Publish.h)
//     int32_t level = event->EventData<LevelUpEvent>().Level;
//
// The type of an event is the type of its payload: TypeOf<LevelUpEvent>(), or the class if the payload is an object. An
// event with children (CreateEventGroup) is the root of a tree of events. Events may be stored for any length of time.
#include "runtime/types/Value.h"

#include <span>
#include <vector>

namespace Qz::Core {

class DirectEventDispatcher;

// An object that publishes events on its dispatcher. Subscribers can listen to a specific publisher.
class IEventPublisher {
public:
    virtual ~IEventPublisher() = default;
    virtual Ref<DirectEventDispatcher> EventDispatcher() const = 0; // may be null
};

// Passes a payload to a new event. An EventPayload refers to the caller's value, so use it for parameters only.
class EventPayload {
public:
    template<class T>
        requires(!std::same_as<std::remove_cvref_t<T>, EventPayload>)
    EventPayload(T&& data) noexcept : EventPayload(StorageOf<std::remove_cvref_t<T>>::cStorage, std::addressof(data)) {
        using S = std::remove_cvref_t<T>;
        static_assert(std::is_copy_constructible_v<S> && alignof(S) <= alignof(ControlBlock));
        if constexpr (!std::is_reference_v<T> && !std::is_const_v<T> && !std::is_trivially_copyable_v<S>)
            constructAt = [](void* at, const void* from) {
                ::new (at) S(std::move(*static_cast<S*>(const_cast<void*>(from))));
            };
    }
    EventPayload(const Storage& storage_, const void* data_) noexcept
        : storage(&storage_), data(data_), constructAt(storage_.copy) {}

    const Storage* storage;
    const void* data;
    void (*constructAt)(void* at, const void* from); // moves temporaries, and copies all other payloads
};

class Event final : public Object {
public:
    static Ref<Event> Create(const EventPayload& payload, Ref<IEventPublisher> sender = {}, Ref<Event> parent = {});
    // Use Create() instead: it allocates the memory for the payload after the event.
    Event(const EventPayload& payload, Ref<IEventPublisher> sender, Ref<Event> parent);
    Event(const Event&) = delete;
    ~Event() override;

    const Type& EventType() const noexcept { return *_storage->type; }
    const Ref<IEventPublisher>& Sender() const noexcept { return _sender; } // may be null
    const Ref<Event>& Parent() const noexcept { return _parent; }           // the event group it belongs to, or null
    void SetParent(Ref<Event> parent) noexcept { _parent = std::move(parent); }

    template<class T> const T& EventData() const {
        if (_storage != &StorageOf<T>::cStorage) RaiseWrongType(EventType(), TypeOf<T>());
        return *static_cast<const T*>(Payload());
    }
    Value EventData() const { return _storage->read(Payload()); }

    std::span<const Ref<Event>> Children() const noexcept { return _children; }
    std::vector<Ref<Event>> Descendants() const; // each event precedes its descendants

    // Create an event with the same parent, sender and payload. Clone also clones the children.
    Ref<Event> Clone() const;
    Ref<Event> CreateEventGroup(std::vector<Ref<Event>> children) const;

    std::string ToString() const override;

private:
    const void* Payload() const noexcept; // stored after the event, in the same allocation

    const Storage* _storage;
    Ref<IEventPublisher> _sender;
    Ref<Event> _parent;
    std::vector<Ref<Event>> _children;
};

// Returns the events, each followed by its descendants.
std::vector<Ref<Event>> WithDescendants(std::span<const Ref<Event>> events);

} // namespace Qz::Core
