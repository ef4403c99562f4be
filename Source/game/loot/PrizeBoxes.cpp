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

void AddUnopenedPrizeBoxesToPending(MetaSimulation& sim) {
    Dictionary<ProtoRef<ProtoPrizeBox>, int32_t> missing = sim.UnopenedPrizeBoxes;
    for (const std::vector<GeneratedLoot>& container : sim.PendingLootContainers)
        for (const GeneratedLoot& loot : container)
            if (loot.Type == LootType::PrizeBox) missing[loot.Proto.Cast<ProtoPrizeBox>()] -= loot.WholeAmount();
    std::vector<GeneratedLoot> boxes;
    for (const auto& [box, count] : missing)
        if (count > 0 && box) // null if a patch has removed the box; a later patch may restore it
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

// Removes and returns the source of one of the player's boxes of this type. Returns an empty optional if the boxes were
// stored without sources.
static std::optional<std::string> TakeSource(MetaSimulation& sim, const ProtoRef<ProtoPrizeBox>& box) {
    std::vector<std::string>* sources = sim.PrizeBoxSources.Find(box);
    if (!sources) return std::nullopt;
    std::string source = std::move(sources->back());
    sources->pop_back();
    if (sources->empty()) sim.PrizeBoxSources.Remove(box);
    return source;
}

// Removes the opened box from PendingLootContainers, so that the client doesn't show it again. Does nothing if all
// boxes of this type in PendingLootContainers are still closed, because the opened box then came from elsewhere, such
// as a purchase.
static void RemoveFromPending(MetaSimulation& sim, const ProtoRef<ProtoPrizeBox>& box) {
    const auto isSameBox = [&](const GeneratedLoot& loot) {
        return loot.Type == LootType::PrizeBox && loot.Proto.ProtoID() == box.ProtoID();
    };
    const int32_t* closed = sim.UnopenedPrizeBoxes.Find(box);
    int32_t opened = closed ? -*closed : 0;
    for (const std::vector<GeneratedLoot>& container : sim.PendingLootContainers)
        for (const GeneratedLoot& loot : container)
            if (isSameBox(loot)) opened += loot.WholeAmount();
    if (opened <= 0) return;
    for (std::vector<GeneratedLoot>& container : sim.PendingLootContainers) {
        const auto waiting = std::ranges::find_if(container, isSameBox);
        if (waiting == container.end()) continue;
        waiting->Amount -= FixedPointNumber::One;
        if (waiting->WholeAmount() <= 0) container.erase(waiting);
        break;
    }
    std::erase_if(sim.PendingLootContainers, [](const auto& container) { return container.empty(); });
}

void AwardPrizeBoxCmd::Apply(MetaSimulation& sim) const {
    if (--sim.UnopenedPrizeBoxes.At(prizeBox) == 0) sim.UnopenedPrizeBoxes.Remove(prizeBox);
    RemoveFromPending(sim, prizeBox);
    const std::string source = TakeSource(sim, prizeBox).value_or(EconSource);

    const auto context = New<MetaSimContext>(RefTo(&sim));
    const Ref<ProtoEconModifiers> multipliers = MultipliersOf(sim);
    const auto rollAndGrant = [&](const Proto::LootTable<MetaSimContext>& table) {
        const auto loot = RollLoot(table, context, {.Source = source, .Multipliers = multipliers.Get()});
        if (!loot.empty()) GrantLoot(sim, loot);
    };
    if (prizeBox->BonusLoot)
        for (int32_t roll = 0; roll < prizeBox->PotentialRolls; ++roll) {
            const auto luck = sim.Random()->GenerateCanonical();
            if (luck * 100 < prizeBox->ChancePerRoll) rollAndGrant(*prizeBox->BonusLoot);
        }
    if (prizeBox->Loot) rollAndGrant(*prizeBox->Loot);
}

} // namespace Brackwen::Sim::Meta::Commands
