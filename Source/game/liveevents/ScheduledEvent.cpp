#include "game/liveevents/ScheduledEvent.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/BonusRounds.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/liveevents/ScheduledEventEffects.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/quests/CollectionReward.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(ScheduledEventStartedEvent, Event)
QZ_RECORD(ScheduledEventEndedEvent, Event)

void ScheduledEvent::PiggyKey::Describe(DescriptionOf<PiggyKey>& type) {
    using Self = PiggyKey;
    type.Inside<ScheduledEvent>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, RecompletionIndex, Collection)
}

void ScheduledEvent::Describe(DescriptionOf<ScheduledEvent>& type) {
    using Self = ScheduledEvent;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _values, _startTime, _endTime, _eventId, _wasActivated, _isActive,
            _wasSkipped, _popupShownCount, _lastPopupTime, _lastBoostInfoPageTime, _currentCollection,
            _currentRecompletionIndex, _bonusRoundPiggyLoot)
    QZ_EACH(QZ_PROPERTY, Proto, Values, EventId, StartTime, EndTime, IsActive, WasEverActive, WasSkipped, IsPastStart,
            IsPastEnd, IsBonusRoundEvent, CurrentStickerCollection, CurrentStickerCollectionIndex,
            CurrentRecompletionIndex, PopupShownCount, LastPopupTime, TimeRemaining, TimeUntilActive,
            IsInActivationWindow, CurrentRewardsTrackNodeIndex, CurrentProgressImageFields, BonusRoundPiggyLoot)
    QZ_EACH(QZ_METHOD, ShouldShowBoostInfoPage)
}

ScheduledEvent::ScheduledEvent(const Ref<ProtoScheduledEvent>& proto, Run run, Ref<AdminValues> values)
    : _protoRef(proto), _values(std::move(values)), _startTime(run.Start), _endTime(run.End),
      _eventId(std::move(run.EventId)) {}

Ref<ProtoScheduledEvent> ScheduledEvent::Proto() const { return Current(_protoRef); }

// Schedule.

bool ScheduledEvent::IsPastStart() const {
    const Ref<Simulation> sim = Sim();
    return sim && sim->Now() >= _startTime;
}
bool ScheduledEvent::IsPastEnd() const {
    const Ref<Simulation> sim = Sim();
    return sim && sim->Now() >= _endTime;
}
std::optional<TimeSpan> ScheduledEvent::TimeUntilActive() const {
    if (!Sim() || IsPastStart()) return {};
    return _startTime.ToDateTime() - Sim()->Now().ToDateTime();
}
std::optional<TimeSpan> ScheduledEvent::TimeRemaining() const {
    if (!_isActive || !IsInActivationWindow()) return {};
    return _endTime.ToDateTime() - Sim()->Now().ToDateTime();
}

// Start and end.

// Applies changes that a content patch may have made since the event started: updates the loot tables and roundels of
// rooms, and replaces the season's pass if the patch removed it. Also updates the end of the club bingo's week, in case
// the event was extended.
void ScheduledEvent::StartSession() {
    const Ref<ProtoScheduledEvent> proto = Proto();
    if (!_isActive || !proto) return;
    MetaSim()->EventLootTables.Remove(RefTo(this));
    MetaSim()->ZidorRoundels.Remove(RefTo(this));
    std::vector<Ref<ProtoScheduledEventEffect>> repeatable;
    for (const Ref<ProtoScheduledEventEffect>& effect : proto->OnActivatedEffects)
        if (effect.As<Proto::AddZidorLootTableEffect>() || effect.As<Proto::AddZidorRoomRoundel>() ||
            effect.As<Proto::StartClubZidorWeekEventEffect>())
            repeatable.push_back(effect);
    RunEffects(repeatable);
    const Ref<ZidorPassMetaData>& season = MetaSim()->ZidorPass();
    if (season->EventId() != _eventId || season->Activated()) return;
    if (const auto effect = proto->GetActiveZidorPassEffect()) season->ReplacePass(effect->Pass());
}

void ScheduledEvent::Activate() {
    _wasActivated = _isActive = true;
    const Ref<ProtoScheduledEvent> proto = Proto();
    const Ref<ProtoEventHUDData> hud = proto ? Current(proto->HUDData) : nullptr;
    if (hud && hud->ResetSweepstakeEntry)
        if (const auto entries = MetaSim()->Resources()->Find(hud->ResetSweepstakeEntry.ProtoID()))
            entries->SetStackCount(0);
    Resubscribe();
    StartQuests();
    UpdateRooms();
    // If the previous season is still active, it must end first and save its points, because the effects of the new
    // season remove them.
    const Ref<ZidorPassMetaData>& pass = MetaSim()->ZidorPass();
    if (proto && proto->IsZidorPassEvent() && pass->EventId() != _eventId) pass->OnDeactivate();
    if (proto) RunEffects(proto->OnActivatedEffects);
    Publish(ScheduledEventStartedEvent{RefTo(this)});
}

// Claims the completed collections that the player hasn't claimed by the end of the event. The rewards of each
// collection are put into a separate chest.
static void ClaimFullCollections(const ScheduledEvent& event, MetaSimulation& sim) {
    for (Ref<ProtoStickerCollection> full;
         (full = event.CurrentStickerCollection()) && full->IsCollectionCompleted(RefTo(&sim));) {
        int32_t paid = 0;
        for (const ResourceAndAmount& sticker : full->GetResourceAndAmountsForCompletion())
            if (const Ref<Resource> resource = sim.Resources()->Find(sticker.Resource.ProtoID())) {
                resource->Spend(sticker.Amount);
                paid += sticker.Amount;
            }
        if (paid == 0) return; // prevents an endless loop if a collection costs nothing
        const int32_t level = event.CurrentStickerCollectionIndex();
        sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "sticker",
                                             .Cat02 = std::string(full->ProtoName()),
                                             .Name = event.EventId(),
                                             .Push = true,
                                             .MilestoneIndex = level});
        sim.PendingLootContainers.push_back(GrantCollectionReward(sim, *full, level));
        sim.Publish(PopSourceSinkFieldsEvent());
        sim.Publish(StickerCollectionCompletedEvent{full}); // advances the event to its next collection
    }
}

void ScheduledEvent::Deactivate() {
    ClaimFullCollections(*this, *MetaSim());
    _isActive = false;
    Resubscribe();
    if (const Ref<Quests::QuestSlot> slot = MetaSim()->QuestManager()->GetEventQuestSlot())
        for (const Ref<Quests::QuestLine>& line : std::vector(slot->QuestLines()))
            if (line->Event == RefTo(this))
                line->RemoveQuests([](const Quests::QuestBase& quest) { return !quest.ReadyToCollect(); });
    if (const Ref<ProtoScheduledEvent> proto = Proto()) RunEffects(proto->OnDeactivatedEffects);
    Publish(ScheduledEventEndedEvent{RefTo(this)});
}

void ScheduledEvent::Skip() {
    _wasSkipped = true;
    if (const Ref<ProtoScheduledEvent> proto = Proto()) RunEffects(proto->OnSkippedEffects);
}

void ScheduledEvent::Unschedule() {
    if (const Ref<ProtoScheduledEvent> proto = Proto()) RunEffects(proto->OnUnscheduledEffects);
}

void ScheduledEvent::StartQuests() {
    const Ref<ProtoScheduledEvent> proto = Proto();
    const Ref<ProtoQuestList> list = proto ? Current(proto->Quests) : nullptr;
    const Ref<Quests::QuestSlot> slot = MetaSim()->QuestManager()->GetEventQuestSlot();
    if (list && slot) slot->StartQuestLine(list)->Event = RefTo(this);
}

// Rebuilds the room lists of the event's adventure points. Rooms that also belong to another active event stay open.
void ScheduledEvent::UpdateRooms() const {
    const Ref<ProtoScheduledEvent> proto = Proto();
    if (!proto) return;
    for (const Ref<EventRoom>& room : proto->Rooms)
        if (const auto point = Current(room->AdventurePoint))
            for (const Ref<Adventures::AdventurePoint>& each : MetaSim()->AdventureManager()->GetAdventurePoints(point))
                each->InitializeZidorRoomsList();
}

// Runs the effects in order. If an effect fails, the remaining effects are skipped, because they may depend on it.
void ScheduledEvent::RunEffects(const std::vector<Ref<ProtoScheduledEventEffect>>& effects) {
    const auto context = New<Proto::ScheduledEventContext>(MetaSim(), RefTo(this));
    try {
        for (const Ref<ProtoScheduledEventEffect>& effect : effects)
            if (effect) effect->Execute(*context).ThrowUnlessSucceeded();
    } catch (...) {
        QzLogger::LogError("ScheduledEvent", "An effect of event {0} has failed: {1}", _eventId,
                           std::current_exception());
    }
}

// Levels.

Ref<EventProgressLevel> ScheduledEvent::CurrentLevel() const {
    const Ref<ProtoScheduledEvent> proto = Proto();
    if (!proto || _currentCollection >= std::ssize(proto->Progression)) return {};
    return proto->Progression[static_cast<size_t>(_currentCollection)];
}
ScheduledEvent::Collection ScheduledEvent::CurrentStickerCollection() const {
    const auto level = CurrentLevel();
    return level ? Current(level->Collection) : nullptr;
}
Dictionary<std::string, std::string> ScheduledEvent::CurrentProgressImageFields() const {
    const auto level = CurrentLevel();
    return level ? level->ImageFields : Dictionary<std::string, std::string>();
}
bool ScheduledEvent::IsBonusRoundEvent() const {
    const Ref<ProtoScheduledEvent> proto = Proto();
    return proto && proto->IsBonusRoundEvent();
}

void ScheduledEvent::Listen(SimSubscriber& events) {
    if (!_isActive) return;
    events.SubscribeGlobal(EventDispatcher(), {this, &ScheduledEvent::OnStickerCollectionCompleted});
    events.SubscribeGlobal(EventDispatcher(), {this, &ScheduledEvent::OnPiggyBetSaved});
    using DCC::Shared::DCCUpdateLocalEvent; // a content patch may change the triggers
    events.SubscribeGlobal(EventDispatcher(),
                           {this, [](ScheduledEvent& self, const DCCUpdateLocalEvent&) { self.Resubscribe(); }});
    const Ref<MetaSimulation> sim = MetaSim();
    if (const Ref<ProtoScheduledEvent> proto = Proto())
        for (const Ref<OfferTrigger>& trigger : proto->DeactivationTriggers)
            trigger->Listen(events, sim, nullptr, [this] { MetaSim()->EventScheduler()->DeactivateEvent(_eventId); });
}

void ScheduledEvent::OnStickerCollectionCompleted(const StickerCollectionCompletedEvent& completed) {
    const Collection& collection = completed.StickerCollection;
    if (!collection || collection != CurrentStickerCollection()) return;
    _bonusRoundPiggyLoot.Remove({_currentRecompletionIndex, collection->ProtoPath()});
    if (!collection->Repeatable) ++_currentCollection;
    if (!collection->ResetProgression) return;
    _currentCollection = 0;
    const int32_t former = _currentRecompletionIndex++;
    // While the last collection was completed but not claimed yet, bets already counted toward the next levels. These
    // bets were saved under the old index (BonusRounds::CalculateMilestone) and are moved to the new index now.
    for (const auto& [key, chips] : Dictionary(_bonusRoundPiggyLoot))
        if (key.RecompletionIndex == former) {
            _bonusRoundPiggyLoot.Remove(key);
            _bonusRoundPiggyLoot[{_currentRecompletionIndex, key.Collection}] += chips;
        }
}

// Once the player has all stickers for the current level, bets count toward the next level. A repeatable collection is
// followed by the same level again.
void ScheduledEvent::OnPiggyBetSaved(const StickerCollectionPiggyBetSave& bet) {
    const Collection& collection = bet.StickerCollection;
    if (!collection || collection != CurrentStickerCollection()) return;
    PiggyKey key{_currentRecompletionIndex, collection->ProtoPath()};
    if (!collection->Repeatable && collection->IsCollectionCompleted(MetaSim())) {
        const auto [milestone, recompletionIndex] = BonusRounds::CalculateMilestone(*this);
        const auto& level = Proto()->Progression[static_cast<size_t>(milestone)];
        key = {recompletionIndex, level->Collection->ProtoPath()};
    }
    _bonusRoundPiggyLoot[key] += FixedPointNumber(bet.BetLevel->BetAmount * bet.NumberOfCardPlay);
}

// Popups and pages that the player has seen.

void ScheduledEvent::MarkSeenEventPopup(DateTime time) {
    _lastPopupTime = time;
    ++_popupShownCount;
}
bool ScheduledEvent::ShouldShowBoostInfoPage() const {
    const Ref<ProtoScheduledEvent> proto = Proto();
    return !proto || proto->BoostInfoPageCooldown == TimeSpan() ||
           Sim()->Now().ToDateTime() > _lastBoostInfoPageTime + proto->BoostInfoPageCooldown;
}

} // namespace Brackwen::Sim::Meta
