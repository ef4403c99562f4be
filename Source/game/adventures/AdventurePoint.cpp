#include "game/adventures/AdventurePoint.h"

#include "core/logging/QzLogger.h"
#include "expressions/EnumRegistry.h"
#include "game/MetaSimulation.h"
#include "game/adventures/Adventure.h"
#include "game/adventures/AdventureEvents.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/loot/Reward.h"
#include "game/player/PlayerEvents.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialEvents.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Adventures {

static constexpr std::string_view cChannel = "Adventures";

void Describe(DescriptionOf<PointState>& type) {
    using Self = PointState;
    type.Mark(Express::EnumRegistryName{"AdventurePoint.PointState"});
    QZ_ENUMERATORS(Inactive, Locked, Unlocked, Complete)
}

QZ_RECORD(AdventurePointUnlockedEvent, Point)

void AdventurePointStarsUpdatedEvent::Describe(DescriptionOf<AdventurePointStarsUpdatedEvent>& type) {
    using Self = AdventurePointStarsUpdatedEvent;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Point, PreviousStars)
}

void AdventurePoint::Describe(DescriptionOf<AdventurePoint>& type) {
    using Self = AdventurePoint;
    using Serialization::SerializedField;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Stars, ActiveZidorRooms)
    type.Field("adventure", &Self::_adventure).Mark(SerializedField());
    type.Field("protoRef", &Self::_protoRef).Mark(SerializedField());
    // Expressions use the first name. The second name is older, and is used in stored data.
#define VALUE(NAME, STORED, FIELD)                                                                                     \
    type.Field(#NAME, &Self::FIELD);                                                                                   \
    type.Field(#STORED, &Self::FIELD).Mark(SerializedField());
    VALUE(PreviousBetLevel, previousBetLevel, PreviousBetLevel)
    VALUE(HasPlayerSeenActivate, hasPlayerSeenActivate, HasPlayerSeenActivate)
    VALUE(HasPlayerSeenUnlock, hasPlayerSeenUnlock, HasPlayerSeenUnlock)
    VALUE(HasPlayerSeenComplete, hasPlayerSeenComplete, HasPlayerSeenComplete)
    VALUE(State, state, _state)
    VALUE(AttemptCount, attemptCount, _attemptCount)
    VALUE(FailedAttemptCount, failedAttemptCount, _failedAttemptCount)
    VALUE(CompletionCount, completionCount, _completionCount)
#undef VALUE

    QZ_EACH(QZ_PROPERTY, Proto, Adventure, CurrentStickerCollection, IsStickerCollectionComplete, HasMultipleRooms)
    QZ_EACH(QZ_METHOD, CheckRoomActivatedAndShowing, GetUnlockedRooms, GetBetAmount, GetMaxBetAmount,
            GetNumberOfCardsSafe, GetHighestAffordableBetLevel, GetUnlockedBetLevels, LatestUnseenRoomUnlocks,
            GetActiveVisibleZidorRooms, GetActiveEventRooms)
    type.Property("Sim", &Self::MetaSim);
    type.Method("NumberOfAvailableMaxBets",
                static_cast<int32_t (Self::*)(int32_t) const>(&Self::NumberOfAvailableMaxBets), {"numberOfCards"});
    type.Method("NumberOfAvailableMaxBets", &Self::MaxBetsOf, {"numberOfCards", "resource"});
    type.Method("NumberOfAvailableMaxBets", &Self::MaxBetsOfProto, {"numberOfCards", "resource"});
}

AdventurePoint::AdventurePoint(const Ref<Adventures::Adventure>& adventure, const Ref<ProtoAdventurePoint>& proto)
    : _adventure(adventure), _protoRef(proto) {
    InitializeZidorRoomsList();
}

void AdventurePoint::OnSimLoaded() {
    MetaSimObject::OnSimLoaded();
    InitializeZidorRoomsList();
}

void AdventurePoint::Listen(SimSubscriber& events) {
    const EventChannel channel = EventDispatcher();
    const auto listen = [&](auto handle) { events.SubscribeGlobal(channel, {this, handle}); };
    listen([](AdventurePoint& self, const DCC::Shared::DCCUpdateLocalEvent&) { self.InitializeZidorRoomsList(); });
    // Adventure points are the most numerous listeners, so they only subscribe to events that can still affect them:
    // open adventure points stay open, and expired adventures stay expired.
    const Ref<Adventures::Adventure> adventure = Adventure();
    if (!adventure || adventure->State() == AdventureState::Expired) return;
    listen(&AdventurePoint::OnStickerCollectionCompleted);
    if (IsOpen()) return;
    listen([](AdventurePoint& self, const AdventurePointCompletedEvent&) { self.EvaluateIfLocked(); });
    listen([](AdventurePoint& self, const FTUEDisabledEvent&) { self.EvaluateIfLocked(); });
    listen([](AdventurePoint& self, const PlayerLevelUpEvent&) { self.EvaluateIfLocked(); });
    listen([](AdventurePoint& self, const AdventurePointStarsUpdatedEvent&) { self.EvaluateIfLocked(); });
}

// Depends only on stored values, so that an adventure point behaves the same whether it was just loaded or was already
// in memory.
bool AdventurePoint::ReactsToEvents() const {
    const Ref<Adventures::Adventure> adventure = Adventure();
    return _state != PointState::Inactive && adventure && adventure->State() != AdventureState::Expired && Proto();
}

void AdventurePoint::EvaluateIfLocked() {
    if (_state == PointState::Locked && ReactsToEvents()) EvaluateUnlock(New<AdventureContext>(Adventure()));
}

void AdventurePoint::Activate() {
    if (_state != PointState::Inactive) return;
    _state = PointState::Locked;
    EvaluateUnlock(New<AdventureContext>(Adventure()));
}

void AdventurePoint::Deactivate() { _state = PointState::Locked; }

bool AdventurePoint::EvaluateUnlock(const Context& context) {
    const Ref<ProtoAdventurePoint> proto = Proto();
    if (proto->UnlockRequirements && !proto->UnlockRequirements->CheckRequirements(context)) return false;
    if (_state == PointState::Locked) Unlock();
    return true;
}

void AdventurePoint::Unlock() {
    if (_state != PointState::Locked)
        return QzLogger::LogWarning(cChannel,
                                    "Could not unlock Adventure Point '{0}', its current state is {1} (and not {2}).",
                                    Proto()->ProtoPath(), _state, PointState::Locked);
    _state = PointState::Unlocked;
    Publish(AdventurePointUnlockedEvent{RefTo(this)});
}

void AdventurePoint::Complete(bool setValues) {
    const Ref<ProtoAdventurePoint> proto = Proto();
    if (_state == PointState::Complete || !proto->CanBeCompleted())
        return QzLogger::LogWarning(cChannel,
                                    "Could not complete Adventure Point '{0}', its current state is {1} (and not {2}).",
                                    proto->ProtoPath(), _state, PointState::Unlocked);
    if (setValues) _attemptCount = _completionCount = proto->MaxCompletions;
    _state = PointState::Complete;
    if (proto->Rewards) {
        const auto loot = RollLoot(*proto->Rewards, New<AdventurePointLootContext>(RefTo(this)));
        if (!loot.empty()) GrantLoot(*MetaSim(), loot, {.Celebration = false});
    }
    Publish(AdventurePointCompletedEvent{RefTo(this)});
}

void AdventurePoint::SetCompletedValues() {
    const Ref<ProtoAdventurePoint> proto = Proto();
    if (!proto->CanBeCompleted()) return;
    _attemptCount = _completionCount = proto->MaxCompletions;
    _state = PointState::Complete;
}

Ref<ProtoStickerCollection> AdventurePoint::CurrentStickerCollection() const {
    return Proto()->GetRankData(Stars)->RankUpCollection.Proto();
}

bool AdventurePoint::IsStickerCollectionComplete() const {
    const Ref<ProtoStickerCollection> collection = CurrentStickerCollection();
    return collection && collection->IsCollectionCompleted(MetaSim());
}

void AdventurePoint::SetStars(int32_t stars) {
    if (stars == Stars) return;
    const int32_t previous = std::exchange(Stars, stars);
    ResetStickerSoftLimits();
    Publish(AdventurePointStarsUpdatedEvent{RefTo(this), previous});
}

// Updates the player's soft limits for the stickers that are needed for the next star.
void AdventurePoint::ResetStickerSoftLimits() {
    const Ref<ProtoStickerCollection> collection = CurrentStickerCollection();
    const Ref<ResourceInventory> resources = MetaSim()->Resources();
    if (!collection || !resources) return;
    for (const auto& [sticker, quantity] : collection->StickerSet)
        if (const Ref<Resource> resource = resources->Find(sticker->ProtoResource.ProtoID()))
            resource->EvaluateLimits();
}

void AdventurePoint::OnStickerCollectionCompleted(const StickerCollectionCompletedEvent& completed) {
    if (!ReactsToEvents() || Stars >= Proto()->MaxStars()) return;
    const Ref<ProtoStickerCollection> current = CurrentStickerCollection();
    if (!current || completed.StickerCollection != current) return;
    SetStars(Stars + 1);
    MetaSim()->Publish(StarsIncreasedQuest{current->ZidorRoom.Proto()});
}

} // namespace Brackwen::Sim::Adventures
