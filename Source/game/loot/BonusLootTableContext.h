#pragma once
// The context of the loot tables that grant a bonus after a round of bingo, either for the bet's tier or for a live
// event. Their expressions can refer to the loot that the round has already yielded.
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
    // The amounts in these lists don't include multipliers, except in LeaderboardLoot.
    Loot ZidorAwardLoot, BoardPickupLoot, LeaderboardLoot, JackpotLoot, RoomItemLoot;
    Loot BetTierBonusLoot; // only set for the loot tables of live events
    Loot AllLoot;          // all loot of the round so far, including multipliers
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
