#pragma once
// The player's current and upcoming live events. They come from the server's calendar (TimelineSchedule.h) or are
// started by triggers (ProtoScheduledEvent::ActivationTriggers).
//
//     sim->EventScheduler()->GetActiveEvent(proto)                            // null if the event isn't active
//     sim->EventScheduler()->IsEventTypeActive(tournaments)
//     "exp": "Sim.EventScheduler.IsEventActive(@p{scheduled_events.party})"
//
// An event starts at its start time if the player meets its requirement. A player who meets the requirement later joins
// at the next level-up or session. Two lists contain the events whose start or end the player hasn't seen
// yet. The client clears each list after showing its events.
#include "game/liveevents/ScheduledEvent.h"
#include "game/liveevents/TimelineSchedule.h"

namespace Brackwen::Sim::Proto {
class ProtoAdventurePoint;
class ProtoScheduledEventsType;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct PlayerLevelUpEvent;

// Published by ActivateEvent() and DeactivateEvent(), but not when an event starts or ends according to the calendar.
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

    const Dictionary<std::string, Event>& Events() const noexcept { return _events; } // by run id
    const std::vector<Event>& UnseenActivatedEvents() const noexcept { return _unseenActivatedEvents; }
    const std::vector<Event>& UnseenDeactivatedEvents() const noexcept { return _unseenDeactivatedEvents; }
    void ClearUnseenActivatedEvents() { _unseenActivatedEvents.clear(); }
    void ClearUnseenDeactivatedEvents() { _unseenDeactivatedEvents.clear(); }

    // Updates the ends of runs, and removes planned runs that aren't on the calendar. These were withdrawn: ended runs
    // that still matter stay on the calendar ("schedule" in Source/server/DOCUMENTS.md). Called before the time since
    // the last session passes. Otherwise, players who were away would miss extensions, and withdrawn runs would start.
    void UpdatePlans(const TimelineSchedule& schedule);
    void StartSession();
    // Ends events that are no longer on the calendar, unless their content sets IgnoreSchedule.
    void LoadEventSchedule(const TimelineSchedule& schedule);

    // If `endTime` is omitted, the event lasts for its content's Duration. If the event is already active, only its end
    // time changes. Returns null if the end time has already passed.
    Event ActivateEvent(const Ref<Proto_t>& proto, const std::string& eventId, std::optional<SimTime> endTime = {});
    void DeactivateEvent(const std::string& eventId); // also ends events from the calendar
    Event GetEvent(const std::string& eventId) const; // null if the event wasn't started by ActivateEvent()

    // If several active events match, the following functions return the first one. If none matches, they return null.
    Event GetActiveEvent(const Ref<Proto_t>& proto) const;
    bool IsEventActive(const Ref<Proto_t>& proto) const { return static_cast<bool>(GetActiveEvent(proto)); }
    bool IsEventTypeActive(const Ref<ProtoScheduledEventsType>& type) const;
    std::vector<ProtoRef<Proto_t>> GetActiveEventProtos() const;
    std::vector<Event> GetActiveEventsIn(const RoomRef& room) const;
    Event GetActiveBonusRoundEvent() const;
    ScheduledEvent::Collection GetActiveBonusRoundCollection() const;
    ScheduledEvent::Collection GetActiveEventCollection() const; // the collection of an event without a bonus round
    Event GetActiveScheduledEventHasCollective() const;          // an event with collections of any kind
    Event GetActiveBoostedEvent() const;
    Event GetActivePassPointBoostedEvent() const;
    Event GetActiveRollingOfferScheduledEvent() const;
    std::vector<Event> GetAllActiveRollingOfferScheduledEvent() const;
    std::vector<RoomRef> GetActiveRooms(const Ref<ProtoAdventurePoint>& point) const; // rooms added by active events

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    // Used by expressions in the content.
    using CollectionRef = ProtoRef<ProtoStickerCollection>;
    CollectionRef EventCollection() const { return GetActiveEventCollection(); }
    CollectionRef BonusRoundCollection() const { return GetActiveBonusRoundCollection(); }
    ProtoRef<Proto_t> BoostedEvent() const { return ContentOf(GetActiveBoostedEvent()); }
    ProtoRef<Proto_t> PassPointBoostedEvent() const { return ContentOf(GetActivePassPointBoostedEvent()); }
    ProtoRef<Proto_t> RollingOfferEvent() const { return ContentOf(GetActiveRollingOfferScheduledEvent()); }
    static ProtoRef<Proto_t> ContentOf(const Event& event) { return event ? event->Proto() : nullptr; }

    using Condition = std::function<bool(const ScheduledEvent& event, const Proto_t& proto)>;

    Event FindActive(const Condition& isWanted) const;
    std::vector<Event> AllEvents() const;   // returns a copy, because effects may add and end events
    bool IsKnown(const Event& event) const; // whether the run is still in _events
    Dictionary<std::string, Event> FindMissing(const TimelineSchedule& schedule) const; // runs not on the calendar
    void SetEndTime(const Event& event, DateTime endTime); // extends the event's offers as well
    Event AddEvent(const Event& event);
    void RemoveEvent(const Event& event);
    enum class Rooms { Close, StayOpen };
    // Deactivates, skips or unschedules the event, and removes it.
    void EndEvent(const Event& event, Rooms rooms = Rooms::Close);
    void ApplyChanges();
    void StartOrEnd(const Event& event);
    void ScheduleNextChange();

    Dictionary<std::string, Event> _trackedEvents; // events started by ActivateEvent(); they are also in _events
    Dictionary<std::string, Event> _events;
    std::vector<Event> _unseenActivatedEvents, _unseenDeactivatedEvents;
    std::optional<SimTimerID> _activeSimTimer;
};

} // namespace Brackwen::Sim::Meta
