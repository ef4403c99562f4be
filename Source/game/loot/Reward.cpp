#include "game/loot/Reward.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/loot/LootEvents.h"
#include "game/loot/LootKinds.h"
#include "game/mail/IMailSystem.h"
#include "game/resources/ProtoResource.h"
#include "game/store/EconModifiers.h"

namespace Brackwen::Sim {

void ResourceGrantedEvent::Describe(DescriptionOf<ResourceGrantedEvent>& type) {
    using Self = ResourceGrantedEvent;
    type.Property("Proto", &Self::Resource);
    QZ_EACH(QZ_RECORD_FIELD, Amount, UnclaimedAmount, Balance, IsSendAnalytic, ExtraData)
}
Ref<Proto::ProtoResource> ResourceGrantedEvent::Resource() const { return Proto.Proto(); }
QZ_RECORD(LootGeneratedEvent, Loots)
QZ_RECORD(ExcessLootGrantedEvent, SourceProto, SourceAmount, ExcessLoot)

static int32_t EvaluateOr1(const Ref<Express::AnyCompiledExpression<int32_t>>& amount,
                           const Express::Context& context) {
    return amount ? amount->Evaluate(context) : 1;
}

std::vector<GeneratedLoot> MakeLoot(const RolledEntries& entries, const Express::Context& context,
                                    IRandomNumberGenerator& random, const RewardOptions& options) {
    std::vector<GeneratedLoot> loot;
    for (const auto& entry : entries) {
        if (entry->LootType == LootType::BattlePassEmptyMilestone) continue;
        const LootKind* kind = LootKind::Find(entry->LootType);
        if (!kind) {
            using enum Utils::LoggingLevel;
            QzLogger::Log("LootGenerator", entry->LootType == LootType::None ? Warning : Error,
                          "LootGenerator: Found unknown loot type: {0}", entry->LootType);
            continue;
        }
        GeneratedLoot& item = loot.emplace_back(GeneratedLoot{.Type = kind->Type, .Proto = entry->LootKey});
        item.Time = entry->Time;
        if (!kind->HasAmount) continue;
        item.Hide = entry->Hide;
        item.CelebrationTemplate = entry->CelebrationTemplateId;
        const int32_t min = EvaluateOr1(entry->MinAmount, context);
        const int32_t max = EvaluateOr1(entry->MaxAmount, context);
        item.Amount = FixedPointNumber(random.Range(min, std::max(min, max)));
        if (kind->Type == LootType::Resource && options.Multipliers)
            item.Amount = FixedPointNumber::Ceil(
                options.Multipliers->GetMultiplier(entry->LootKey->ProtoPath(), options.Source) * item.Amount);
    }
    return loot;
}

// Uses the current content, because a patch may have changed it since the loot was stored.
static void Claim(LootClaim& claim, std::vector<GeneratedLoot>& loot) {
    const Ref<MetaSimulation> sim = RefTo(&claim.Sim);
    for (GeneratedLoot& item : loot) {
        const LootKind* kind = LootKind::Find(item.Type);
        if (item.Proto.HasValue()) item.Proto = TryResolve(sim, item.Proto);
        if (kind && kind->Claim)
            kind->Claim(claim, item);
        else
            QzLogger::LogWarning("StandardLootClaimer", "Failed to claim loot of type {0}", item.Type);
    }
}

std::vector<GeneratedLoot> ClaimLoot(MetaSimulation& sim, std::vector<GeneratedLoot> loot,
                                     const RewardOptions& options) {
    LootClaim claim{sim, options};
    Claim(claim, loot);
    return loot;
}

void GrantLoot(MetaSimulation& sim, const std::vector<GeneratedLoot>& loot, const RewardOptions& options) {
    if (options.Mail && !options.Mail->IsReady())
        throw InvalidOperationException("Cannot create a mail-compatible loot claimer with this mail system, it is not "
                                        "ready to accept mail.");
    const auto group = PublishGlobalEventGroup(sim.EventDispatcher(), CelebrationGroupEvent());
    LootClaim claim{sim, options};
    std::vector<GeneratedLoot> merged = AggregateLoot(loot);
    Claim(claim, merged);
    PublishGlobal(sim.EventDispatcher(), LootGrantedEvent{.Loot = std::move(merged),
                                                          .ClaimedLoot = std::move(claim.Claimed),
                                                          .UnclaimedLoot = std::move(claim.Unclaimed),
                                                          .TitleOverride = options.Title,
                                                          .IgnoreCelebration = !options.Celebration,
                                                          .ExtraData = options.ExtraData});
}

} // namespace Brackwen::Sim
