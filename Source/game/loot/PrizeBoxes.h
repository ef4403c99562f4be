#pragma once
// A box with rewards: opening it rolls its bonus table a number of times, each with a chance, and then its main table.
//
//     "prize_boxes": {"gold": {"friendly_name": "Golden box", "loot": {…}, "bonus_loot": {…}, "potential_rolls": 3,
//                              "chance_per_roll": 25}}
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

class ProtoPrizeBox final : public ProtoResource {
public:
    static void Describe(DescriptionOf<ProtoPrizeBox>& type);
    void Validate(IValidationServices& services) override;

    Ref<LootTable<MetaSimContext>> Loot, BonusLoot; // the bonus may be missing
    int32_t PotentialRolls = 0;
    FixedPointNumber ChancePerRoll; // out of 100
    std::string RewardsTemplate, SFXClaimEvent;
};

} // namespace Brackwen::Sim::Proto
