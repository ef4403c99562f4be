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
#include "runtime/types/Types.h"

namespace Brackwen::Sim::Proto {

ScheduledEventContext::ScheduledEventContext(Ref<MetaSimulation> sim, const Ref<ScheduledEvent>& event)
    : MetaSimContext(std::move(sim)), Event(event), EventId(event ? event->EventId() : ""),
      EndTime(event ? event->EndTime().ToDateTime() : DateTime()) {}
ScheduledEventContext::~ScheduledEventContext() = default;
void ScheduledEventContext::Describe(DescriptionOf<ScheduledEventContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("Event", &ScheduledEventContext::Event);
}

// All effect types that content can use, each with the class that implements it.
#define EFFECTS(EFFECT)                                                                                                \
    EFFECT(StartAdventure, StartAdventureEffect)                                                                       \
    EFFECT(AddZidorLootTable, AddZidorLootTableEffect)                                                                 \
    EFFECT(RemoveZidorLootTables, RemoveZidorLootTablesEffect)                                                         \
    EFFECT(RemoveZidorRoundels, RemoveZidorRoundelsEffect)                                                             \
    EFFECT(StartLeagueEvent, StartLeagueEventEffect)                                                                   \
    EFFECT(EndLeagueEvent, EndLeagueEventEffect)                                                                       \
    EFFECT(StartLeagueEventSeason, StartLeagueEventSeasonEffect)                                                       \
    EFFECT(EndLeagueEventSeason, EndLeagueEventSeasonEffect)                                                           \
    EFFECT(SkipLeagueEvent, SkipLeagueEventEffect)                                                                     \
    EFFECT(ResetClubZidorWeekEvent, ClubZidorResetEventEffect)                                                         \
    EFFECT(StartClubZidorWeekEvent, StartClubZidorWeekEventEffect)                                                     \
    EFFECT(ActivateTacticalOffer, ActivateTacticalOfferEffect)                                                         \
    EFFECT(DeactivateTacticalOffer, DeactivateTacticalOfferEffect)                                                     \
    EFFECT(AddZidorRoomRoundel, AddZidorRoomRoundel)                                                                   \
    EFFECT(SetEventResourceAmount, SetEventResourceAmountEffect)                                                       \
    EFFECT(ResetPopupCooldowns, ResetPopupCooldownsEffect)                                                             \
    EFFECT(ActivateZidorPass, ActivateZidorPassEffect)                                                                 \
    EFFECT(DeactivateZidorPass, DeactivateZidorPassEffect)                                                             \
    EFFECT(ActivateABTesting, ActivateABTestingEffect)                                                                 \
    EFFECT(DeactivateABTesting, DeactivateABTestingEffect)                                                             \
    EFFECT(SetPurchaseCount, SetPurchaseCountEffect)

namespace {

#define WORD_OF(WORD, CLASS) WORD,
enum class EffectType : int32_t { Invalid, EFFECTS(WORD_OF) };
#undef WORD_OF

#define ROW_OF(WORD, CLASS) {#WORD, EffectType::WORD, &TypeOf<CLASS>()},
constexpr struct EffectRow {
    const char* word;
    EffectType type;
    const Type* effect;
} cEffects[] = {{"Invalid", EffectType::Invalid, nullptr}, EFFECTS(ROW_OF)};
#undef ROW_OF

void Describe(DescriptionOf<EffectType>& type) {
    type.Inside<ProtoScheduledEventEffect>();
    for (const EffectRow& row : cEffects) type.Enumerator(row.word, row.type);
}

} // namespace

void RegisterScheduledEventEffects() {
    for (const EffectRow& row : cEffects)
        if (row.effect) Types::Register("BrackwenSim", {row.effect});
}

// Returns false if the object's "type" is missing or unknown.
static bool ReadEffect(const JsonNode& json, const Storage& storage, void* at) {
    auto kind = EffectType::Invalid;
    json.GetValue("type", kind);
    const auto* row = std::ranges::find(cEffects, kind, &EffectRow::type);
    if (row == std::end(cEffects) || !row->effect) return false;
    const Ref<Object> effect = json.Services().CreateProto(*row->effect, json.JsonPath());
    json.Services().InitFromJson(*effect, json);
    storage.ref->set(at, effect.Get());
    return true;
}

void ProtoScheduledEventEffect::Describe(DescriptionOf<ProtoScheduledEventEffect>& type) {
    ProtoDescription b(type);
    b.Ignored().Mark(ReadsFromJson{&ReadEffect});
}

} // namespace Brackwen::Sim::Proto
