#pragma once
// A box with rewards: opening it rolls its bonus table a number of times, each with a chance, and then its main table.
// The player opens boxes one by one, with a command for each. The simulation counts those that are still closed, and
// knows where each one came from, because that may multiply its contents.
//
//     "prize_boxes": {"gold": {"friendly_name": "Golden box", "loot": {…}, "bonus_loot": {…}, "potential_rolls": 3,
//                              "chance_per_roll": 25}}
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"
#include "game/commands/SimCommand.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

class ProtoPrizeBox final : public ProtoResource {
public:
    static void Describe(DescriptionOf<ProtoPrizeBox>& type);
    void Validate(IValidationServices& services) override;

    Ref<LootTable<MetaSimContext>> Loot, BonusLoot; // BonusLoot may be null
    int32_t PotentialRolls = 0;
    FixedPointNumber ChancePerRoll; // out of 100
    std::string RewardsTemplate, SFXClaimEvent;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Adds all boxes that are still closed to the rewards that the client has yet to show, where they stay until the player
// opens them. These boxes come from a round, or the player closed the game before opening them.
void KeepUnopenedPrizeBoxes(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class AwardPrizeBoxCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<AwardPrizeBoxCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoPrizeBox> prizeBox;
    int32_t MilestoneIndex = -1; // the milestone at which it was earned, for telemetry
    std::string EconSource;      // decides how resources are multiplied, if the box was stored without a source
};

} // namespace Brackwen::Sim::Meta::Commands
