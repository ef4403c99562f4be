#include "game/loot/PrizeBoxes.h"

#include "game/MetaSimulation.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoPrizeBox, Category("prize_boxes").Base<ProtoResource>(), KEY(FriendlyDescription, "description"),
        KEY(PotentialRolls, "potential_rolls"), KEY(ChancePerRoll, "chance_per_roll"), KEY(Loot, "loot").Validated(),
        KEY(BonusLoot, "bonus_loot"), KEY(RewardsTemplate, "rewards_template"), KEY(SFXClaimEvent, "sfx_claim"))

void ProtoPrizeBox::Validate(IValidationServices& services) {
    ProtoResource::Validate(services);
    if (!Loot) services.RecordError(Format("PrizeBox '{0}' must define a 'loot' table.", ProtoPath()));
    const std::string rewards = "DownloadableContent/UI/" + RewardsTemplate;
    if (!RewardsTemplate.empty() && !services.DoesAssetExist(rewards + ".prefab"))
        services.RecordError(Format("Rewards template {0} does not exist.", rewards));
}

} // namespace Brackwen::Sim::Proto
