#pragma once
// The context for the loot tables that pay a bonus after a round of bingo: those of the bet's tier, and those of live
// events. They can look at what the round has already given.
//
//     "min_amount": "GetAmountOfResource(AllLoot, @p{resources.stamina}) / 10"             // in the content
#include "game/MetaSimContext.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {

class ProtoPlayerTitleOption;
class ProtoPortraitOption;
class ProtoResource;
class ProtoZidorBetLevel;

class BonusLootTableContext final : public MetaSimContext {
public:
    using Loot = std::vector<GeneratedLoot>;

    explicit BonusLootTableContext(Ref<MetaSimulation> sim = {}, Ref<ProtoZidorBetLevel> betLevel = {});
    ~BonusLootTableContext() override;
    static void Describe(DescriptionOf<BonusLootTableContext>& type);

    Ref<ProtoZidorBetLevel> BetLevel;
    // These lists are without multipliers, except for LeaderboardLoot, which is already multiplied.
    Loot ZidorAwardLoot, BoardPickupLoot, LeaderboardLoot, JackpotLoot, RoomItemLoot;
    Loot BetTierBonusLoot; // only set for the loot tables of live events
    Loot AllLoot;          // all loot of the round so far, with multipliers
    int32_t AmountOfDaubs = 0;

    int32_t GetAmountOfDaubs() const { return AmountOfDaubs; }
    static bool LootContainsResource(const Loot& lootList, const Ref<ProtoResource>& protoResource);
    static int32_t GetAmountOfResource(const Loot& lootList, const Ref<ProtoResource>& protoResource);
    static bool LootContainsXP(const Loot& lootList);
    static int32_t GetAmountOfXP(const Loot& lootList);
    static bool LootContainsPortraitItem(const Loot& lootList, const Ref<ProtoPortraitOption>& protoPortraitOption);
    static bool LootContainsPlayerTitle(const Loot& lootList, const Ref<ProtoPlayerTitleOption>& protoTitleOption);
};

} // namespace Brackwen::Sim::Proto
