#pragma once
// A box with rewards. When the box is opened, the bonus table is rolled up to PotentialRolls times, each time with a
// probability of ChancePerRoll. Then the main table is rolled. The player opens each box with a separate command. The
// simulation stores the number of closed boxes and the source of each, because resources in a box may be multiplied by
// a factor for its source.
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
    FixedPointNumber ChancePerRoll; // in percent
    std::string RewardsTemplate, SFXClaimEvent;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Adds all closed boxes to PendingLootContainers, where they stay until the player opens them. The boxes were won in a
// round, or the player closed the game before opening them.
void AddUnopenedPrizeBoxesToPending(MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class AwardPrizeBoxCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<AwardPrizeBoxCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoPrizeBox> prizeBox;
    int32_t MilestoneIndex = -1; // the milestone at which the box was earned, for telemetry
    std::string EconSource;      // the source for multiplying resources if the box was stored without one
};

} // namespace Brackwen::Sim::Meta::Commands
