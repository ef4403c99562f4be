#include "game/loot/PrizeBoxes.h"

#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/Reward.h"
#include "game/rewards/PlayerStanding.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoPrizeBox, Category("prize_boxes").Base<ProtoResource>(), QZ_KEY(FriendlyDescription, "description"),
           QZ_KEY(PotentialRolls, "potential_rolls"), QZ_KEY(ChancePerRoll, "chance_per_roll"),
           QZ_KEY(Loot, "loot").Validated(), QZ_KEY(BonusLoot, "bonus_loot").Validated(),
           QZ_KEY(RewardsTemplate, "rewards_template"), QZ_KEY(SFXClaimEvent, "sfx_claim"))

void ProtoPrizeBox::Validate(IValidationServices& services) {
    ProtoResource::Validate(services);
    if (!Loot) services.RecordError(Format("PrizeBox '{0}' must define a 'loot' table.", ProtoPath()));
    const std::string rewards = "UI/" + RewardsTemplate;
    if (!RewardsTemplate.empty() && !services.DoesAssetExist(rewards))
        services.RecordError(Format("Rewards template {0} does not exist.", rewards));
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void KeepUnopenedPrizeBoxes(MetaSimulation& sim) {
    Dictionary<ProtoRef<ProtoPrizeBox>, int32_t> missing = sim.UnopenedPrizeBoxes;
    for (const std::vector<GeneratedLoot>& container : sim.PendingLootContainers)
        for (const GeneratedLoot& loot : container)
            if (loot.Type == LootType::PrizeBox) missing[loot.Proto.Cast<ProtoPrizeBox>()] -= loot.WholeAmount();
    std::vector<GeneratedLoot> boxes;
    for (const auto& [box, count] : missing)
        if (count > 0 && box) // null if a patch has removed the box; a later patch may bring it back
            boxes.push_back({.Type = LootType::PrizeBox,
                             .Proto = box.Cast<ProtoIdentifiable>(),
                             .Amount = FixedPointNumber(count)});
    if (!boxes.empty()) sim.PendingLootContainers.push_back(std::move(boxes));
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(AwardPrizeBoxCmd, "meta_sim_commands.award_prize_box", prizeBox, MilestoneIndex, EconSource)
bool AwardPrizeBoxCmd::CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const {
    return (prizeBox && sim.UnopenedPrizeBoxes.Contains(prizeBox)) ||
           Refuse(failed, Format("The player has no closed box '{0}'", prizeBox));
}

void AwardPrizeBoxCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "offer",
                                         .Cat02 = "prize_box",
                                         .Name = std::string(prizeBox->ProtoName()),
                                         .Instance = prizeBox.ProtoID(),
                                         .MilestoneIndex = MilestoneIndex});
}

// Empty if the box was stored without a source.
static std::optional<std::string> TakeSource(MetaSimulation& sim, const ProtoRef<ProtoPrizeBox>& box) {
    std::vector<std::string>* sources = sim.PrizeBoxSources.Find(box);
    if (!sources) return std::nullopt;
    std::string source = std::move(sources->back());
    sources->pop_back();
    if (sources->empty()) sim.PrizeBoxSources.Remove(box);
    return source;
}

// Removes the opened box from PendingLootContainers, where it would be shown again, but empty. If all boxes of this
// kind there are still closed, the opened one came from elsewhere, such as a purchase, and none is removed.
static void TakeFromPending(MetaSimulation& sim, const ProtoRef<ProtoPrizeBox>& box) {
    const auto isOne = [&](const GeneratedLoot& loot) {
        return loot.Type == LootType::PrizeBox && loot.Proto.ProtoID() == box.ProtoID();
    };
    const int32_t* closed = sim.UnopenedPrizeBoxes.Find(box);
    int32_t opened = closed ? -*closed : 0;
    for (const std::vector<GeneratedLoot>& container : sim.PendingLootContainers)
        for (const GeneratedLoot& loot : container)
            if (isOne(loot)) opened += loot.WholeAmount();
    if (opened <= 0) return;
    for (std::vector<GeneratedLoot>& container : sim.PendingLootContainers) {
        const auto waiting = std::ranges::find_if(container, isOne);
        if (waiting == container.end()) continue;
        waiting->Amount -= FixedPointNumber::One;
        if (waiting->WholeAmount() <= 0) container.erase(waiting);
        break;
    }
    std::erase_if(sim.PendingLootContainers, [](const auto& container) { return container.empty(); });
}

void AwardPrizeBoxCmd::Apply(MetaSimulation& sim) const {
    if (--sim.UnopenedPrizeBoxes.At(prizeBox) == 0) sim.UnopenedPrizeBoxes.Remove(prizeBox);
    TakeFromPending(sim, prizeBox);
    const std::string source = TakeSource(sim, prizeBox).value_or(EconSource);

    const auto context = New<MetaSimContext>(RefTo(&sim));
    const Ref<ProtoEconModifiers> multipliers = MultipliersOf(sim);
    const auto open = [&](const Proto::LootTable<MetaSimContext>& table) {
        const auto loot = RollLoot(table, context, {.Source = source, .Multipliers = multipliers.Get()});
        if (!loot.empty()) GrantLoot(sim, loot);
    };
    if (prizeBox->BonusLoot)
        for (int32_t roll = 0; roll < prizeBox->PotentialRolls; ++roll) {
            const auto luck = sim.Random()->GenerateCanonical();
            if (luck * 100 < prizeBox->ChancePerRoll) open(*prizeBox->BonusLoot);
        }
    if (prizeBox->Loot) open(*prizeBox->Loot);
}

} // namespace Brackwen::Sim::Meta::Commands
