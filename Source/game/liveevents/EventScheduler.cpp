#include "game/liveevents/EventScheduler.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/liveevents/ScheduledEventEffects.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/ABMetaData.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/quests/StickerCollections.h"
#include "game/store/IAPPersistence.h"
#include "game/time/MistakenEnd.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/Hierarchy.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

static constexpr std::string_view cLogChannel = "EventScheduler";

QZ_RECORD(ScheduledEventActivatedEvent, ScheduledEvent)
QZ_RECORD(ScheduledEventDeactivatedEvent, ScheduledEvent)

void EventScheduler::Describe(DescriptionOf<EventScheduler>& type) {
    using Self = EventScheduler;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _trackedEvents, _events, _unseenActivatedEvents, _unseenDeactivatedEvents,
            _activeSimTimer)
    QZ_EACH(QZ_PROPERTY, Events, UnseenActivatedEvents, UnseenDeactivatedEvents)
    QZ_EACH(QZ_METHOD, IsEventActive, IsEventTypeActive, GetActiveEvent, GetActiveBonusRoundEvent,
            GetActiveRollingOfferScheduledEvent, GetActiveScheduledEventHasCollective,
            GetAllActiveRollingOfferScheduledEvent, GetActiveEventProtos, GetEvent)
    // These methods return a ProtoRef instead of the object, so that expressions can also read its HasValue.
    type.Method("GetActiveEventCollection", &Self::EventCollection);
    type.Method("GetActiveBonusRoundCollection", &Self::BonusRoundCollection);
    type.Method("GetActiveBoostedEvent", &Self::BoostedEvent);
    type.Method("GetActivePassPointBoostedEvent", &Self::PassPointBoostedEvent);
    type.Method("GetActiveRollingOfferEvent", &Self::RollingOfferEvent);
}

// Sessions and the calendar.

Dictionary<std::string, EventScheduler::Event> EventScheduler::FindMissing(const TimelineSchedule& schedule) const {
    Dictionary<std::string, Event> missing = _events;
    for (const std::string& id : schedule.UnknownRuns) missing.Remove(id);
    for (const TimelineEvent& planned : schedule.Events) {
        for (const auto& [id, time] : planned.EventTimes) missing.Remove(id);
        if (planned.HasTimes) continue;
        for (const auto& [id, event] : _events)
            if (event->Proto() == planned.ProtoEvent) missing.Remove(id);
    }
    return missing;
}

void EventScheduler::UpdatePlans(const TimelineSchedule& schedule) {
    for (const auto& [id, event] : FindMissing(schedule))
        if (const Ref<Proto_t> proto = event->Proto(); !event->IsPastStart() && !(proto && proto->IgnoreSchedule))
            EndEvent(event);
    for (const TimelineEvent& planned : schedule.Events)
        for (const auto& [id, time] : planned.EventTimes)
            if (const Event* known = _events.Find(id); known && (*known)->StartTime() < time.EndTime)
                SetEndTime(*known, time.EndTime);
    ScheduleNextChange();
}

void EventScheduler::SetEndTime(const Event& event, DateTime endTime) {
    event->SetEndTime(endTime);
    MetaSim()->TacticalOfferManager()->ExtendOffersOfEvent(event->EventId(), endTime);
}

// Also ends the offers and the season pass of events whose content was removed, because no effects can do so.
void EventScheduler::StartSession() {
    const Ref<MetaSimulation> sim = MetaSim();
    for (const Event& event : AllEvents())
        if (event->Proto()) {
            event->StartSession();
        } else {
            sim->TacticalOfferManager()->DeactivateOffersOfEvent(event->EventId());
            EndEvent(event);
        }
    const Ref<ZidorPassMetaData>& season = sim->ZidorPass();
    if (season->Activated() && !_events.Contains(season->EventId())) season->OnDeactivate();
}

// Returns the tickets and stickers that the start or the end of the event takes from players.
static std::vector<int32_t> ResourcesResetBy(const ProtoScheduledEvent& event) {
    std::vector<int32_t> resources;
    for (const auto* effects : {&event.OnActivatedEffects, &event.OnDeactivatedEffects})
        for (const Ref<ProtoScheduledEventEffect>& effect : *effects)
            if (const auto reset = effect.As<Proto::SetEventResourceAmountEffect>())
                resources.push_back(reset->ResourceID());
    const ProtoEventHUDData* hud = event.HUDData.Get();
    if (hud && hud->ResetSweepstakeEntry.HasValue()) resources.push_back(hud->ResetSweepstakeEntry.ProtoID());
    return resources;
}

// Returns whether players lose tickets, stickers or the golden pass if one event starts before the other ends.
static bool Conflict(const ProtoScheduledEvent& one, const ProtoScheduledEvent& other) {
    if (&one == &other || (one.IsZidorPassEvent() && other.IsZidorPassEvent())) return true;
    const std::vector<int32_t> resources = ResourcesResetBy(one);
    return std::ranges::find_first_of(resources, ResourcesResetBy(other)) != resources.end();
}

// Operators look for these messages before players get a new calendar (HOSTING.md).
static void LogOverlaps(const std::vector<Ref<ScheduledEvent>>& runs) {
    for (const Ref<ScheduledEvent>& run : runs)
        for (const Ref<ScheduledEvent>& next : runs) {
            const bool isOverlap = next != run && !next->WasEverActive() && !run->IsPastEnd() &&
                                   next->StartTime() >= run->StartTime() && next->StartTime() < run->EndTime();
            if (isOverlap && run->Proto() && next->Proto() && Conflict(*next->Proto(), *run->Proto()))
                QzLogger::LogError(cLogChannel, "'{0}' starts before '{1}' ends: players lose what they have collected",
                                   next->EventId(), run->EventId());
        }
}

void EventScheduler::LoadEventSchedule(const TimelineSchedule& schedule) {
    const Dictionary<std::string, Event> missing = FindMissing(schedule);
    for (const std::string& id : schedule.UnknownRuns)
        QzLogger::LogWarning(cLogChannel, "The content doesn't have the event of '{0}'", id);
    for (const TimelineEvent& planned : schedule.Events) {
        if (!planned.ProtoEvent)
            throw ProtoNullReferenceException("EventScheduler failed because evt.ProtoEvent is null.");
        for (const auto& [id, time] : planned.EventTimes) {
            if (time.EndTime == DateTime() ||
                IsMistakenEnd({cLogChannel, id, "end"}, time.EndTime, Sim()->Now().ToDateTime()))
                continue;
            if (const Event* known = _events.Find(id)) {
                if ((*known)->Proto() != planned.ProtoEvent || (*known)->StartTime() != time.StartTime)
                    QzLogger::LogError(cLogChannel,
                                       "'{0}' doesn't start at {1}: the player already has a run with the id '{2}'",
                                       planned.ProtoEvent->ProtoPath(), time.StartTime, id);
                SetEndTime(*known, time.EndTime);
            } else {
                AddEvent(New<ScheduledEvent>(planned.ProtoEvent, ScheduledEvent::Run{id, time.StartTime, time.EndTime},
                                             planned.AdminValues));
            }
        }
    }
    for (const auto& [id, event] : missing) {
        const Ref<Proto_t> proto = event->Proto();
        const bool isOver = event->IsPastEnd() && !event->IsActive();
        if (IsKnown(event) && (isOver || !(proto && proto->IgnoreSchedule))) EndEvent(event);
    }
    LogOverlaps(AllEvents());
    ApplyChanges();
}

void EventScheduler::EndEvent(const Event& event, Rooms rooms) {
    if (event->IsActive())
        event->Deactivate();
    else if (!event->WasEverActive() && !event->IsPastEnd())
        event->Unschedule();
    else if (!event->WasEverActive() && !event->WasSkipped())
        event->Skip();
    if (!IsKnown(event)) return; // the effects of the event's end have started a new run
    if (rooms == Rooms::Close) event->UpdateRooms();
    RemoveEvent(event);
}

EventScheduler::Event EventScheduler::AddEvent(const Event& event) {
    AddChild(event);
    return _events[event->EventId()] = event;
}
void EventScheduler::RemoveEvent(const Event& event) {
    // Removes everything that the event added to the simulation, in case the event's effects didn't.
    const Ref<MetaSimulation> sim = MetaSim();
    sim->EventLootTables.Remove(event);
    sim->ZidorRoundels.Remove(event);
    _trackedEvents.Remove(event->EventId());
    _events.Remove(event->EventId());
    RemoveFromSimAndHierarchy(event);
}
bool EventScheduler::IsKnown(const Event& event) const {
    const Event* known = _events.Find(event->EventId());
    return known && *known == event;
}
std::vector<EventScheduler::Event> EventScheduler::AllEvents() const {
    std::vector<Event> events;
    for (const auto& [id, event] : _events) events.push_back(event);
    return events;
}

// Starts and ends the events that are due.

// An event's next run may begin exactly when the current run ends. A new run resets the player's tickets and stickers,
// so the current run must end first, even if it comes later in the calendar. Its rooms are closed last, so that rooms
// that belong to both runs stay open and keep the powerups that the player has drawn there.
void EventScheduler::ApplyChanges() {
    std::vector<Event> events = AllEvents();
    const auto others = std::ranges::stable_partition(
        events, [](const Event& event) { return event->IsActive() && event->IsPastEnd(); });
    for (const Event& event : events)
        if (IsKnown(event)) StartOrEnd(event);
    for (const Event& ended : std::ranges::subrange(events.begin(), others.begin()))
        if (IsKnown(ended)) ended->UpdateRooms();
    ScheduleNextChange();
}

// Logs the information that operators need when a player doesn't get a rolling offer.
static void LogRollingOffer(const ScheduledEvent& event, const ProtoScheduledEvent& proto, const MetaSimulation& sim) {
    const auto test = sim.AbMetaData();
    QzLogger::LogNormal("RollingOfferEvent",
                        "====={0} - IsInActivationWindow {1} - RollingOfferEventActivated {2} - QzID {3} - Level {4} - "
                        "AbMetaData.GroupName {5} - MaxOfAVGAndLastPurchase(10) {6}====================",
                        proto.ProtoName(), event.IsInActivationWindow(),
                        static_cast<bool>(sim.EventScheduler()->GetActiveRollingOfferScheduledEvent()),
                        sim.Player()->QzID(), sim.Player()->Level(), test ? test->GroupName() : "",
                        sim.IAPPersistence()->MaxOfAVGAndLastPurchase(10));
}

void EventScheduler::StartOrEnd(const Event& event) {
    const Ref<Proto_t> proto = event->Proto();
    if (!proto) // removed by a content patch; the next session removes the event
        return QzLogger::Log(cLogChannel, event->IsPastEnd() ? LoggingLevel::Warning : LoggingLevel::Error,
                             "proto of the event id {0} is null, simTime {1} :: startTime {2} :: endTime {3}",
                             event->EventId(), Sim()->Now(), event->StartTime(), event->EndTime());
    if (proto->IsRollingOffer) LogRollingOffer(*event, *proto, *MetaSim());
    const auto meetsRequirement = [&] {
        return !proto->Requirement || proto->Requirement->CheckRequirements(New<MetaSimContext>(MetaSim()));
    };
    if (event->IsInActivationWindow()) {
        if (event->WasEverActive() || !meetsRequirement()) return;
        _unseenActivatedEvents.push_back(event);
        event->Activate();
    } else if (event->IsPastEnd() && event->IsActive()) {
        _unseenDeactivatedEvents.push_back(event);
        event->Deactivate();
    } else if (event->IsPastEnd() && !event->WasEverActive() && !event->WasSkipped()) {
        event->Skip();
    }
}

void EventScheduler::ScheduleNextChange() {
    const Ref<Simulation> sim = Sim();
    SimTime next = SimTime::MaxValue;
    for (const auto& [id, event] : _events) {
        const SimTime time = event->IsPastStart() ? event->EndTime() : event->StartTime();
        if (time > sim->Now() && time < next) next = time;
    }
    if (_activeSimTimer) sim->RemoveTimer(*std::exchange(_activeSimTimer, std::nullopt));
    if (next != SimTime::MaxValue) _activeSimTimer = sim->ScheduleTimer(next, RefTo(this));
}

void EventScheduler::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _activeSimTimer.reset();
    ApplyChanges();
}

void EventScheduler::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim && _activeSimTimer) oldSim->RemoveTimer(*std::exchange(_activeSimTimer, std::nullopt));
}

// Events that are started and ended by triggers.

void EventScheduler::Listen(SimSubscriber& events) {
    using DCC::Shared::DCCUpdateLocalEvent;
    events.SubscribeGlobal(EventDispatcher(), [this](const PlayerLevelUpEvent&) { ApplyChanges(); });
    events.SubscribeGlobal(EventDispatcher(),
                           {this, [](EventScheduler& self, const DCCUpdateLocalEvent&) { self.Resubscribe(); }});
    const auto all =
        Sim()->ProtoResolver()->GetOrDefaultByID<ProtoCollection<Proto_t>>(HardCodedProtoIDs::ScheduledEvents);
    if (!all) return;
    const Ref<MetaSimulation> sim = MetaSim();
    for (const Ref<Proto_t>& proto : *all)
        for (const Ref<OfferTrigger>& trigger : proto->ActivationTriggers)
            trigger->Listen(events, sim, nullptr,
                            [this, proto] { ActivateEvent(proto, std::string(proto->ProtoName())); });
}

EventScheduler::Event EventScheduler::ActivateEvent(const Ref<Proto_t>& proto, const std::string& eventId,
                                                    std::optional<SimTime> endTime) {
    QzLogger::Log(cLogChannel, Utils::LoggingLevel::Debug, "Activating event '{0}' with ID '{1}'.", proto->ProtoName(),
                  eventId);
    const SimTime now = Sim()->Now();
    const SimTime end = endTime ? *endTime : now + SimTimeSpan(proto->Duration);
    if (end <= now) {
        DeactivateEvent(eventId);
        return {};
    }
    Event event;
    if (const Event* known = _events.Find(eventId)) event = *known;
    if (event && event->IsPastEnd()) {    // the new run begins before the old run has been ended
        EndEvent(event, Rooms::StayOpen); // the rooms keep the powerups that the player has drawn there
        event = GetEvent(eventId);        // the effects of the old run's end may have started the new run
    }
    if (event) {
        if (_trackedEvents.Contains(eventId)) Publish(ScheduledEventDeactivatedEvent{event});
        event->SetEndTime(end);
    } else {
        event = AddEvent(New<ScheduledEvent>(proto, ScheduledEvent::Run{eventId, now, end}));
        _trackedEvents[eventId] = event;
    }
    ApplyChanges();
    // Closes the rooms of the old run if the player can't take part in the new run.
    if (IsKnown(event)) event->UpdateRooms();
    Publish(ScheduledEventActivatedEvent{event});
    return event;
}

void EventScheduler::DeactivateEvent(const std::string& eventId) {
    const Event* known = _events.Find(eventId);
    if (!known || (*known)->IsPastEnd()) return;
    const Event event = *known;
    const Ref<Proto_t> proto = event->Proto();
    QzLogger::Log(cLogChannel, Utils::LoggingLevel::Debug, "De-activating Event '{0}' with ID '{1}'.",
                  proto ? proto->ProtoName() : "(null)", eventId);
    _trackedEvents.Remove(eventId);
    event->SetEndTime(Sim()->Now());
    Publish(ScheduledEventDeactivatedEvent{event});
    ApplyChanges();
}

EventScheduler::Event EventScheduler::GetEvent(const std::string& eventId) const {
    const Event* event = _trackedEvents.Find(eventId);
    return event ? *event : nullptr;
}

// Queries.

EventScheduler::Event EventScheduler::FindActive(const Condition& isWanted) const {
    for (const auto& [id, event] : _events)
        if (event->IsActive())
            if (const Ref<Proto_t> proto = event->Proto(); proto && isWanted(*event, *proto)) return event;
    return {};
}

EventScheduler::Event EventScheduler::GetActiveEvent(const Ref<Proto_t>& proto) const {
    return FindActive([&](const ScheduledEvent&, const Proto_t& each) { return &each == proto.Get(); });
}
bool EventScheduler::IsEventTypeActive(const Ref<ProtoScheduledEventsType>& type) const {
    return type && FindActive([&](const ScheduledEvent&, const Proto_t& proto) {
               return proto.EventType.ProtoID() == type->ProtoID();
           });
}
std::vector<ProtoRef<ProtoScheduledEvent>> EventScheduler::GetActiveEventProtos() const {
    std::vector<ProtoRef<Proto_t>> protos;
    for (const auto& [id, event] : _events)
        if (event->IsActive() && event->Proto()) protos.push_back(event->Proto());
    return protos;
}
std::vector<EventScheduler::Event> EventScheduler::GetActiveEventsIn(const RoomRef& room) const {
    std::vector<Event> events = AllEvents();
    std::erase_if(events, [&](const Event& event) {
        const Ref<Proto_t> proto = event->IsActive() ? event->Proto() : nullptr;
        return !proto || std::ranges::find(proto->Rooms, room, &EventRoom::Room) == proto->Rooms.end();
    });
    return events;
}

EventScheduler::Event EventScheduler::GetActiveBonusRoundEvent() const {
    return FindActive([](const ScheduledEvent&, const Proto_t& proto) { return proto.IsBonusRoundEvent(); });
}
ScheduledEvent::Collection EventScheduler::GetActiveBonusRoundCollection() const {
    const Event event = GetActiveBonusRoundEvent();
    return event ? event->CurrentStickerCollection() : nullptr;
}
ScheduledEvent::Collection EventScheduler::GetActiveEventCollection() const {
    const Event event = FindActive([](const ScheduledEvent&, const Proto_t& proto) {
        return proto.HasCollectibles() && !proto.IsBonusRoundEvent();
    });
    return event ? event->CurrentStickerCollection() : nullptr;
}
EventScheduler::Event EventScheduler::GetActiveScheduledEventHasCollective() const {
    return FindActive([](const ScheduledEvent&, const Proto_t& proto) { return proto.HasCollectibles(); });
}
EventScheduler::Event EventScheduler::GetActiveBoostedEvent() const {
    return FindActive([](const ScheduledEvent&, const Proto_t& proto) { return proto.Boosted; });
}
EventScheduler::Event EventScheduler::GetActivePassPointBoostedEvent() const {
    return FindActive([](const ScheduledEvent&, const Proto_t& proto) { return proto.PassPointBoosted; });
}
EventScheduler::Event EventScheduler::GetActiveRollingOfferScheduledEvent() const {
    return FindActive([](const ScheduledEvent&, const Proto_t& proto) { return proto.IsRollingOffer; });
}
std::vector<EventScheduler::Event> EventScheduler::GetAllActiveRollingOfferScheduledEvent() const {
    std::vector<Event> events = AllEvents();
    std::erase_if(events, [](const Event& event) {
        return !event->IsActive() || !event->Proto() || !event->Proto()->IsRollingOffer;
    });
    return events;
}

std::vector<EventScheduler::RoomRef> EventScheduler::GetActiveRooms(const Ref<ProtoAdventurePoint>& point) const {
    std::vector<RoomRef> rooms;
    for (const ProtoRef<Proto_t>& event : GetActiveEventProtos())
        for (const Ref<EventRoom>& entry : event->Rooms)
            if (entry->Room && entry->AdventurePoint.ProtoID() == point->ProtoID() &&
                !std::ranges::count(rooms, entry->Room))
                rooms.push_back(entry->Room);
    return rooms;
}

} // namespace Brackwen::Sim::Meta
