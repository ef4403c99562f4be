#pragma once
// The live events that run or will run for the player. They come with the server's calendar (TimelineSchedule.h), or
// start by themselves when something happens (ProtoScheduledEvent::ActivationTriggers).
//
//     sim->EventScheduler()->GetActiveEvent(proto)                            // null if it isn't active
//     sim->EventScheduler()->IsEventTypeActive(tournaments)
//     "exp": "Sim.EventScheduler.IsEventActive(@p{scheduled_events.party})"
//
// An event starts when its time has come and the player meets its requirement. Players who meet it later join at their
// next level or session. Starts and ends that the player hasn't been told about wait in two lists, until the client
// reports that they were shown.
#include "game/liveevents/ScheduledEvent.h"
#include "game/liveevents/TimelineSchedule.h"

namespace Brackwen::Sim::Proto {
class ProtoAdventurePoint;
class ProtoScheduledEventsType;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct PlayerLevelUpEvent;

// Published by ActivateEvent() and DeactivateEvent(), but not when an event starts or ends as the calendar says.
struct ScheduledEventActivatedEvent {
    Ref<Meta::ScheduledEvent> ScheduledEvent;
    static void Describe(DescriptionOf<ScheduledEventActivatedEvent>& type);
};
struct ScheduledEventDeactivatedEvent {
    Ref<Meta::ScheduledEvent> ScheduledEvent;
    static void Describe(DescriptionOf<ScheduledEventDeactivatedEvent>& type);
};

class EventScheduler final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    using Event = Ref<ScheduledEvent>;
    using Proto_t = ProtoScheduledEvent;
    using RoomRef = ProtoRef<ProtoZidorRoom>;

    static void Describe(DescriptionOf<EventScheduler>& type);

    const Dictionary<std::string, Event>& Events() const noexcept { return _events; } // by the ids of their runs
    const std::vector<Event>& UnseenActivatedEvents() const noexcept { return _unseenActivatedEvents; }
    const std::vector<Event>& UnseenDeactivatedEvents() const noexcept { return _unseenDeactivatedEvents; }
    void ClearUnseenActivatedEvents() { _unseenActivatedEvents.clear(); }
    void ClearUnseenDeactivatedEvents() { _unseenDeactivatedEvents.clear(); }

    void StartSession();
    // Ends events that are no longer on the calendar, unless their content has IgnoreSchedule.
    void LoadEventSchedule(const TimelineSchedule& schedule);

    // Without `endTime`, the event lasts for its content's Duration. If it is already active, only its end changes.
    // Returns null if the end has already passed.
    Event ActivateEvent(const Ref<Proto_t>& proto, const std::string& eventId, std::optional<SimTime> endTime = {});
    void DeactivateEvent(const std::string& eventId); // also for events of the calendar
    Event GetEvent(const std::string& eventId) const; // null if it wasn't started by ActivateEvent

    // If several are active, these return the first one; if none is, null.
    Event GetActiveEvent(const Ref<Proto_t>& proto) const;
    bool IsEventActive(const Ref<Proto_t>& proto) const { return static_cast<bool>(GetActiveEvent(proto)); }
    bool IsEventTypeActive(const Ref<ProtoScheduledEventsType>& type) const;
    std::vector<ProtoRef<Proto_t>> GetActiveEventProtos() const;
    Event GetActiveBonusRoundEvent() const;
    ScheduledEvent::Collection GetActiveBonusRoundCollection() const;
    ScheduledEvent::Collection GetActiveEventCollection() const; // from an event without a bonus round
    Event GetActiveScheduledEventHasCollective() const;          // one with collections of any kind
    Event GetActiveBoostedEvent() const;
    Event GetActivePassPointBoostedEvent() const;
    Event GetActiveRollingOfferScheduledEvent() const;
    std::vector<Event> GetAllActiveRollingOfferScheduledEvent() const;
    std::vector<RoomRef> GetActiveRooms(const Ref<ProtoAdventurePoint>& point) const; // rooms that events bring there

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    // For content.
    using CollectionRef = ProtoRef<ProtoStickerCollection>;
    CollectionRef EventCollection() const { return GetActiveEventCollection(); }
    CollectionRef BonusRoundCollection() const { return GetActiveBonusRoundCollection(); }
    ProtoRef<Proto_t> BoostedEvent() const { return ContentOf(GetActiveBoostedEvent()); }
    ProtoRef<Proto_t> PassPointBoostedEvent() const { return ContentOf(GetActivePassPointBoostedEvent()); }
    ProtoRef<Proto_t> RollingOfferEvent() const { return ContentOf(GetActiveRollingOfferScheduledEvent()); }
    static ProtoRef<Proto_t> ContentOf(const Event& event) { return event ? event->Proto() : nullptr; }

    using Test = std::function<bool(const ScheduledEvent& event, const Proto_t& proto)>;

    Event FirstActive(const Test& isWanted) const;
    std::vector<Event> AllEvents() const;   // a copy: effects may add and end events
    bool IsKnown(const Event& event) const; // whether this run is still in _events
    Event Add(const Event& event);
    void Drop(const Event& event);
    enum class Rooms { Close, StayOpen };
    void End(const Event& event, Rooms rooms = Rooms::Close); // stops it if it is active, and removes it
    void ApplyChanges();
    void Update(const Event& event);
    void ScheduleNextChange();

    Dictionary<std::string, Event> _trackedEvents; // those started by triggers; they are in _events, too
    Dictionary<std::string, Event> _events;
    std::vector<Event> _unseenActivatedEvents, _unseenDeactivatedEvents;
    std::optional<SimTimerID> _activeSimTimer;
};

} // namespace Brackwen::Sim::Meta
