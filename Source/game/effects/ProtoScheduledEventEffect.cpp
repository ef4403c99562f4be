#include "game/effects/ProtoScheduledEventEffect.h"

#include "content/JsonReaders.h"
#include "content/ProtoDescription.h"
#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/effects/ABTestingEffects.h"
#include "game/leagues/LeagueEffects.h"
#include "game/liveevents/Popups.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/liveevents/ScheduledEventEffects.h"
#include "game/offers/OfferCommands.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/store/ShopCommands.h"

namespace Brackwen::Sim::Proto {

ScheduledEventContext::ScheduledEventContext(Ref<MetaSimulation> sim, const Ref<ScheduledEvent>& event)
    : MetaSimContext(std::move(sim)), Event(event), EventId(event ? event->EventId() : ""),
      EndTime(event ? event->EndTime().ToDateTime() : DateTime()) {}
ScheduledEventContext::~ScheduledEventContext() = default;
void ScheduledEventContext::Describe(DescriptionOf<ScheduledEventContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("Event", &ScheduledEventContext::Event);
}

void Describe(DescriptionOf<ProtoScheduledEventEffect::EffectType>& type) {
    using Self = ProtoScheduledEventEffect::EffectType;
    type.Inside<ProtoScheduledEventEffect>();
    QZ_EACH(QZ_ENUMERATOR, Invalid, StartAdventure, AddZidorLootTable, RemoveZidorLootTables, RemoveZidorRoundels,
            StartLeagueEvent, EndLeagueEvent, StartLeagueEventSeason, EndLeagueEventSeason, SkipLeagueEvent,
            ResetClubZidorWeekEvent, StartClubZidorWeekEvent, ActivateTacticalOffer, DeactivateTacticalOffer,
            AddZidorRoomRoundel, SetEventResourceAmount, ResetPopupCooldowns, ActivateZidorPass, DeactivateZidorPass,
            ActivateABTesting, DeactivateABTesting, SetPurchaseCount)
}

// In the order of their types.
static constexpr const Type* cEffects[] = {nullptr,
                                           &TypeOf<StartAdventureEffect>(),
                                           &TypeOf<AddZidorLootTableEffect>(),
                                           &TypeOf<RemoveZidorLootTablesEffect>(),
                                           &TypeOf<RemoveZidorRoundelsEffect>(),
                                           &TypeOf<StartLeagueEventEffect>(),
                                           &TypeOf<EndLeagueEventEffect>(),
                                           &TypeOf<StartLeagueEventSeasonEffect>(),
                                           &TypeOf<EndLeagueEventSeasonEffect>(),
                                           &TypeOf<SkipLeagueEventEffect>(),
                                           &TypeOf<ClubZidorResetEventEffect>(),
                                           &TypeOf<StartClubZidorWeekEventEffect>(),
                                           &TypeOf<ActivateTacticalOfferEffect>(),
                                           &TypeOf<DeactivateTacticalOfferEffect>(),
                                           &TypeOf<AddZidorRoomRoundel>(),
                                           &TypeOf<SetEventResourceAmountEffect>(),
                                           &TypeOf<ResetPopupCooldownsEffect>(),
                                           &TypeOf<ActivateZidorPassEffect>(),
                                           &TypeOf<DeactivateZidorPassEffect>(),
                                           &TypeOf<ActivateABTestingEffect>(),
                                           &TypeOf<DeactivateABTestingEffect>(),
                                           &TypeOf<SetPurchaseCountEffect>()};

// An object of no known type is no effect.
static bool ReadEffect(const JsonNode& json, const Storage& storage, void* at) {
    auto kind = ProtoScheduledEventEffect::EffectType::Invalid;
    json.GetValue("type", kind);
    const auto index = static_cast<size_t>(kind);
    if (index >= std::size(cEffects) || !cEffects[index]) return false;
    const Ref<Object> effect = json.Services().CreateProto(*cEffects[index], json.JsonPath());
    json.Services().InitFromJson(*effect, json);
    storage.ref->lead(at, effect.Get());
    return true;
}

void ProtoScheduledEventEffect::Describe(DescriptionOf<ProtoScheduledEventEffect>& type) {
    ProtoDescription b(type);
    b.Ignored().Mark(ReadsFromJson{&ReadEffect});
}

} // namespace Brackwen::Sim::Proto
