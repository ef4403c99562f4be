#pragma once
// A box with rewards: opening it rolls its bonus table a number of times, each with a chance, and then its main table.
// Whoever gets boxes opens them one by one, with a command each. The simulation counts those that are still closed,
// and knows where each is from, as that may multiply what is in it.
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

    Ref<LootTable<MetaSimContext>> Loot, BonusLoot; // the bonus may be missing
    int32_t PotentialRolls = 0;
    FixedPointNumber ChancePerRoll; // out of 100
    std::string RewardsTemplate, SFXClaimEvent;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Boxes that the player hasn't opened, since they came with a round or the game was closed meanwhile, go to the rewards
// that the client has still to show. They stay there until he opens them.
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
    int32_t MilestoneIndex = -1; // that it was earned at, for the telemetry
    std::string EconSource;      // by which resources are multiplied, where the box was stored without one
};

} // namespace Brackwen::Sim::Meta::Commands
