#include "game/loot/BonusLootTableContext.h"

#include "game/MetaSimulation.h"
#include "game/player/PortraitItems.h"
#include "game/player/ProtoPlayer.h"
#include "game/resources/ProtoResource.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"

namespace Brackwen::Sim::Proto {

using Loot = BonusLootTableContext::Loot;

BonusLootTableContext::BonusLootTableContext(Ref<MetaSimulation> sim, Ref<ProtoZidorBetLevel> betLevel)
    : MetaSimContext(std::move(sim)), BetLevel(std::move(betLevel)) {}
BonusLootTableContext::~BonusLootTableContext() = default;

void BonusLootTableContext::Describe(DescriptionOf<BonusLootTableContext>& type) {
    using Self = BonusLootTableContext;
    type.Base<MetaSimContext>();
    type.Field("BetLevel", &Self::BetLevel);
    type.Field("ZidorAwardLoot", &Self::ZidorAwardLoot);
    type.Field("BoardPickupLoot", &Self::BoardPickupLoot);
    type.Field("LeaderboardLoot", &Self::LeaderboardLoot);
    type.Field("JackpotLoot", &Self::JackpotLoot);
    type.Field("RoomItemLoot", &Self::RoomItemLoot);
    type.Field("BetTierBonusLoot", &Self::BetTierBonusLoot);
    type.Field("AllLoot", &Self::AllLoot);
    type.Field("AmountOfDaubs", &Self::AmountOfDaubs);
    type.Method("LootContainsResource", &Self::LootContainsResource, {"lootList", "protoResource"});
    type.Method("GetAmountOfResource", &Self::GetAmountOfResource, {"lootList", "protoResource"});
    type.Method("LootContainsXP", &Self::LootContainsXP, {"lootList"});
    type.Method("GetAmountOfXP", &Self::GetAmountOfXP, {"lootList"});
    type.Method("GetAmountOfDaubs", &Self::GetAmountOfDaubs, {});
    type.Method("LootContainsPortraitItem", &Self::LootContainsPortraitItem, {"lootList", "protoPortraitOption"});
    type.Method("LootContainsPlayerTitle", &Self::LootContainsPlayerTitle, {"lootList", "protoTitleOption"});
}

static bool Contains(const Loot& loot, LootType type, const ProtoRef<ProtoIdentifiable>& proto) {
    return std::ranges::any_of(loot,
                               [&](const GeneratedLoot& each) { return each.Type == type && each.Proto == proto; });
}
static int32_t SumAmounts(const Loot& loot, LootType type, const ProtoRef<ProtoIdentifiable>& proto) {
    int32_t amount = 0;
    for (const GeneratedLoot& each : loot)
        if (each.Type == type && each.Proto == proto) amount += each.WholeAmount();
    return amount;
}

bool BonusLootTableContext::LootContainsResource(const Loot& lootList, const Ref<ProtoResource>& protoResource) {
    const ProtoRef<ProtoIdentifiable> proto(protoResource);
    return std::ranges::any_of(lootList, [&](const GeneratedLoot& each) { return each.Proto == proto; });
}
int32_t BonusLootTableContext::GetAmountOfResource(const Loot& lootList, const Ref<ProtoResource>& protoResource) {
    return SumAmounts(lootList, LootType::Resource, protoResource);
}
bool BonusLootTableContext::LootContainsXP(const Loot& lootList) {
    return Contains(lootList, LootType::PlayerExperience, {});
}
int32_t BonusLootTableContext::GetAmountOfXP(const Loot& lootList) {
    return SumAmounts(lootList, LootType::PlayerExperience, {});
}
bool BonusLootTableContext::LootContainsPortraitItem(const Loot& lootList,
                                                     const Ref<ProtoPortraitOption>& protoPortraitOption) {
    return Contains(lootList, LootType::PortraitItem, protoPortraitOption);
}
bool BonusLootTableContext::LootContainsPlayerTitle(const Loot& lootList,
                                                    const Ref<ProtoPlayerTitleOption>& protoTitleOption) {
    return Contains(lootList, LootType::PlayerTitleOption, protoTitleOption);
}

} // namespace Brackwen::Sim::Proto
