#include "game/pass/ZidorPassCommands.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/Reward.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::Meta::Commands {

void ClaimZidorPassContext::Describe(DescriptionOf<ClaimZidorPassContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("ZidorPassReward", &ClaimZidorPassContext::RewardPath); // a milestone's reward
    type.Field("BonusBankReward", &ClaimZidorPassContext::RewardPath);
}

// Adds the data that the server needs to validate the claim.
static void AddPassData(const std::optional<PassSeason>& season, JsonObject& claim) {
    claim.Set("pass_points", season ? season->PassPoints : 0);
    claim.Set("mileStone_configs", season ? season->Pass->MileStonesAsJson() : JsonArray());
}

static Ref<ClaimZidorPassContext> ContextOfClaim(const Ref<MetaSimulation>& sim, const SimCommand& command,
                                                 const ISharedKey& key, const SharedViews& fetched) {
    auto context = New<ClaimZidorPassContext>(sim, command);
    const Ref<Object>* view = fetched.Find(&key);
    if (const auto reward = view ? view->As<ZidorPassRewardView>() : nullptr) context->RewardPath = reward->Reward;
    return context;
}

static Ref<ProtoZidorPassReward> FindReward(const ClaimZidorPassContext& context, const char* what) {
    const std::string& path = context.RewardPath;
    Ref<ProtoZidorPassReward> reward;
    if (!path.empty())
        reward =
            context.Sim()->ProtoResolver()->GetOrDefaultByID<ProtoZidorPassReward>(Proto::ProtoIDGen::FromPath(path));
    if (!reward)
        QzLogger::LogWarning(ZidorPassMetaData::ZIDOR_PASS_LOG_CHANNEL,
                             "{0} {1} is missing. Cant loot anything. Something wrong here?", what, path);
    return reward;
}

// Refuses claims for unknown events. The backend records claims by event id, so the same reward could be claimed again
// under a different id.
static bool IsClaimableSeason(const ClaimZidorPassContext& context, const std::string& eventID,
                              IFailedPreconditionHandler& failed) {
    return context.Sim()->ZidorPass()->SeasonOf(eventID) ||
           Refuse(failed, Format("'{0}' is neither the season nor the last one", eventID));
}

QZ_COMMAND(ClaimZidorPassMileStoneRewardCmd, "meta_sim_commands.claim_zidor_pass_milestone_reward", EventID, TierIndex,
           IsGolden)
FetchRequests ClaimZidorPassMileStoneRewardCmd::MakeFetchRequests(const Ref<Simulation>& sim) const {
    JsonObject claim{{"zidor_pass_event_id", EventID}, {"is_golden", IsGolden}, {"tier_index", TextOf(TierIndex)}};
    AddPassData(sim.Cast<MetaSimulation>()->ZidorPass()->SeasonOf(EventID), claim);
    return {New<ZidorPassFetchRequest>(MetaSharedKeys::ClaimZidorPassMileStone, std::move(claim))};
}
Ref<ClaimZidorPassContext> ClaimZidorPassMileStoneRewardCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                           const SharedViews& fetched) const {
    return ContextOfClaim(sim, *this, MetaSharedKeys::ClaimZidorPassMileStone, fetched);
}
bool ClaimZidorPassMileStoneRewardCmd::CheckAdditionalPreconditions(Context& context,
                                                                    IFailedPreconditionHandler& failed) const {
    if (!IsClaimableSeason(context, EventID, failed)) return false;
    const PassSeason season = *context.Sim()->ZidorPass()->SeasonOf(EventID);
    const bool isReached = TierIndex >= 0 && TierIndex < season.Pass->LevelAt(season.PassPoints).MileStones;
    return isReached || Refuse(failed, Format("The player hasn't reached milestone {0}", TierIndex));
}
void ClaimZidorPassMileStoneRewardCmd::Apply(Context& context) const {
    const Ref<ProtoZidorPassReward> reward = FindReward(context, "ZidorPassReward");
    if (!reward) return;
    Reward(*context.Sim(), *reward->Loot, New<LootMetaSimContext>(context.Sim()));
    context.Sim()->Publish(ClaimZidorPassMileStoneRewardEvent{EventID, TierIndex, IsGolden});
}

QZ_COMMAND(ClaimBonusBankRewardCmd, "meta_sim_commands.claim_bonus_bank_reward", EventID, TierBonusBankIndex)
FetchRequests ClaimBonusBankRewardCmd::MakeFetchRequests(const Ref<Simulation>& sim) const {
    const std::optional<PassSeason> season = sim.Cast<MetaSimulation>()->ZidorPass()->SeasonOf(EventID);
    JsonObject claim{{"zidor_pass_event_id", EventID}, {"bonus_bank_tier_index", TextOf(TierBonusBankIndex)}};
    AddPassData(season, claim);
    if (season) claim.Set("bonusBank_configs", season->Pass->BonusBank->ToJson());
    return {New<ZidorPassFetchRequest>(MetaSharedKeys::ClaimZidorPassBonusBank, std::move(claim))};
}
Ref<ClaimZidorPassContext> ClaimBonusBankRewardCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                  const SharedViews& fetched) const {
    return ContextOfClaim(sim, *this, MetaSharedKeys::ClaimZidorPassBonusBank, fetched);
}
bool ClaimBonusBankRewardCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    if (!IsClaimableSeason(context, EventID, failed)) return false;
    const PassSeason season = *context.Sim()->ZidorPass()->SeasonOf(EventID);
    const bool isFull =
        TierBonusBankIndex >= 0 && TierBonusBankIndex < season.Pass->LevelAt(season.PassPoints).BonusTiers;
    return isFull || Refuse(failed, Format("The player hasn't filled bonus tier {0}", TierBonusBankIndex));
}
void ClaimBonusBankRewardCmd::Apply(Context& context) const {
    const Ref<ProtoZidorPassReward> reward = FindReward(context, "BonusBankReward");
    if (!reward) return;
    const Ref<ProtoZidorPassBonusBank> bank = context.Sim()->ZidorPass()->SeasonOf(EventID)->Pass->BonusBank;
    std::vector<GeneratedLoot> loot = RollLoot(*reward->Loot, New<LootMetaSimContext>(context.Sim()));
    std::erase_if(loot, [](const GeneratedLoot& item) { return item.Type != LootType::Resource; });
    for (GeneratedLoot& item : loot) item.Amount = bank->RewardForTier(item.Amount, TierBonusBankIndex);
    GrantLoot(*context.Sim(), loot);
    context.Sim()->Publish(ClaimBonusBankRewardEvent{EventID, TierBonusBankIndex});
}

} // namespace Brackwen::Sim::Meta::Commands

namespace Brackwen::Sim::Proto {

void ActivateZidorPassEffect::Describe(DescriptionOf<ActivateZidorPassEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(_proto, "proto").Required();
    b.Property("Proto", &ActivateZidorPassEffect::Pass);
}
Task<> ActivateZidorPassEffect::Execute(IContext& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    sim->Publish(ZidorPassActivateEvent{context.EventId, context.EndTime.Ticks(), _proto});
    sim->ZidorPass()->OnActivate(_proto, context.EventId);
    return CompletedTask();
}

void DeactivateZidorPassEffect::Describe(DescriptionOf<DeactivateZidorPassEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(_proto, "proto").Required();
}
Task<> DeactivateZidorPassEffect::Execute(IContext& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    if (sim->ZidorPass()->IsTakenOverFrom(context.EventId)) return CompletedTask();
    sim->Publish(ZidorPassDeactivateEvent{_proto});
    sim->ZidorPass()->OnDeactivate();
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto
