#include "game/rewards/DailyRewards.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/quests/GenericQuestUpdate.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/PlayerStanding.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoDailyStreakBonus, Category("streak_bonus"), QZ_KEY(FriendlyDescription, "friendly_description"),
           QZ_KEY(BonusMultiplier, "bonus_multiplier"))

void ProtoDailyRewardConfig::Describe(DescriptionOf<ProtoDailyRewardConfig>& type) {
    ProtoDescription b(type);
    b.Instance("daily_rewards_config");
    QZ_KEY(FeatureUnlockRequirement, "feature_requirement").Required();
    QZ_KEY(NotificationMessage, "notification_message");
    QZ_KEY(InitialDelay, "initial_delay");
    QZ_KEY(_chipLootArray, "chip_loot_array");
    QZ_KEY(DiamondLootArray, "diamond_loot_array");
    QZ_KEY(ChipTable, "chip_loot").Required().Validated();
    QZ_KEY(DiamondTable, "diamond_loot").Required().Validated();
    QZ_KEY(Streaks, "streaks").Resolved();
    QZ_KEY(_bonusChipsPerStarLevel, "bonus_chips_per_star_level");
    b.Method("GetChipDripBase", &ProtoDailyRewardConfig::GetChipDripBase, {"metaSim"});
    b.Method("GetStarLevelBonusChips", &ProtoDailyRewardConfig::GetStarLevelBonusChips, {"sim", "levelIterAdjustment"});
}

void ProtoDailyRewardConfig::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!NotificationMessage)
        services.ErrorHandler().RecordWarning("No notification_message defined for daily reward.");
}

static Array<int32_t> Evaluate(const ProtoDailyRewardConfig::Amounts& amounts, const Ref<MetaSimulation>& sim) {
    return amounts ? amounts->Evaluate(New<MetaSimContext>(sim)) : Array<int32_t>();
}

Array<int32_t> ProtoDailyRewardConfig::GetChipDripBase(const Ref<MetaSimulation>& sim) const {
    return Evaluate(_chipLootArray, sim);
}

int32_t ProtoDailyRewardConfig::GetStarLevelBonusChips(const Ref<MetaSimulation>& sim,
                                                       int32_t levelIterAdjustment) const {
    return AtOrLast(Evaluate(_bonusChipsPerStarLevel, sim), TotalStarLevel(*sim) + levelIterAdjustment);
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

namespace Resources = HardCodedProtoIDs::Resources;

static constexpr const char* cSource = "daily_bonus"; // the daily reward's name in the economy modifiers

void DailyRewards::Describe(DescriptionOf<DailyRewards>& type) {
    using Self = DailyRewards;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, InitialClaimDelayTime, NumConsecutiveCollections, LastCollectedTime)
    QZ_EACH(QZ_PROPERTY, HasBeenEnabled, CheckIsFeatureAvailable, Proto, ReadyToCollect, NextCollectionTime,
            NextRewardNotificationMessage)
    type.Property("HasInitialClaimDelayTime", &Self::HasBeenEnabled);
    QZ_EACH(QZ_METHOD, TimeRemaining)
}

Ref<ProtoDailyRewardConfig> DailyRewards::Proto() const {
    return Sim()->ProtoResolver()->GetByID<ProtoDailyRewardConfig>(HardCodedProtoIDs::DailyRewards::DailyRewardsConfig);
}

bool DailyRewards::CheckIsFeatureAvailable() const {
    const auto requirement = Proto()->FeatureUnlockRequirement;
    return !requirement || requirement->CheckRequirements(New<MetaSimContext>(MetaSim()));
}

SimTimeSpan DailyRewards::TimeRemaining() const { return NextCollectionTime() - Sim()->Now().ToDateTime(); }

bool DailyRewards::ReadyToCollect() const {
    return Sim()->Now() >= InitialClaimDelayTime && TimeRemaining() < TimeSpan() && CheckIsFeatureAvailable();
}

void DailyRewards::SetInitialClaimDelayTime() {
    if (!Sim()) return QzLogger::LogError("DailyRewards", "Cannot set the initial claim delay time with a null Sim.");
    InitialClaimDelayTime = Sim()->Now().ToDateTime() + Proto()->InitialDelay;
}

int32_t DailyRewards::NextStreak() const {
    return IsStreakLost(Sim()->Now().ToDateTime()) ? 0 : NumConsecutiveCollections + 1;
}

ProtoRef<ProtoDailyStreakBonus> DailyRewards::StreakBonus(int32_t streak) const {
    return AtOrLast(Proto()->Streaks, streak);
}

Ref<DailyRewardsContext> DailyRewards::MakeContext(size_t levelCount) const {
    const auto sim = MetaSim();
    const auto context = New<DailyRewardsContext>(sim, sim->Random());
    context->RequestLevel = Meta::ClampIndex(sim->Player()->Level() - 1, levelCount);
    return context;
}

void DailyRewards::Claim() {
    const Ref<MetaSimulation> sim = MetaSim();
    const Ref<ProtoDailyRewardConfig> proto = Proto();
    NumConsecutiveCollections = NextStreak();
    const auto streak = StreakBonus(NumConsecutiveCollections);
    const FixedPointNumber multiplier = streak ? streak->BonusMultiplier : FixedPointNumber::One;

    const auto chips = MakeContext(proto->GetChipDripBase(sim).size());
    chips->StarLevelChipsBonus = proto->GetStarLevelBonusChips(sim, 0);
    chips->StreakMultiplier = multiplier;
    Reward(*sim, *proto->ChipTable, chips,
           {.Source = cSource, .Multipliers = Meta::MultipliersOf(*sim).Get(), .Celebration = false});

    const auto diamonds = MakeContext(proto->DiamondLootArray.size());
    diamonds->StreakMultiplier = multiplier;
    Reward(*sim, *proto->DiamondTable, diamonds, {.Celebration = false});
    LastCollectedTime = sim->Now();
}

// Appends the table's amounts of the resource to `awards`. They include the economy modifier, but not the streak bonus.
static void AddPreview(const Proto::LootTable<DailyRewardsContext>& table, const Ref<DailyRewardsContext>& context,
                       int32_t resourceID, FixedPointNumber multiplier, std::vector<GeneratedLoot>& awards) {
    const Express::ContextOf<DailyRewardsContext> expressionContext(context);
    for (const auto& entry : table.Preview(context)) {
        if (entry->LootType != LootType::Resource || entry->LootKey.ProtoID() != resourceID) continue;
        const int32_t amount = entry->MinAmount ? entry->MinAmount->Evaluate(expressionContext) : 1;
        awards.push_back({.Type = LootType::Resource,
                          .Proto = entry->LootKey,
                          .Amount = FixedPointNumber::Ceil(amount * multiplier)});
    }
}

DailyRewardsReport DailyRewards::GetCollectReport() const {
    DailyRewardsReport report;
    if (!ReadyToCollect()) return report;
    const Ref<MetaSimulation> sim = MetaSim();
    const Ref<ProtoDailyRewardConfig> proto = Proto();
    const Ref<ProtoEconModifiers> multipliers = Meta::MultipliersOf(*sim);
    const FixedPointNumber multiplier =
        multipliers ? multipliers->GetMultiplier(sim->Resources()->Chips()->Proto()->ProtoPath(), cSource)
                    : FixedPointNumber::One;
    AddPreview(*proto->ChipTable, MakeContext(proto->GetChipDripBase(sim).size()), Resources::Chips, multiplier,
               report.Awards);
    AddPreview(*proto->DiamondTable, MakeContext(proto->DiamondLootArray.size()), Resources::Diamonds,
               FixedPointNumber::One, report.Awards);
    report.StarLevelChipsBonus = FixedPointNumber::CeilToInt(proto->GetStarLevelBonusChips(sim, 0) * multiplier);
    report.StreakBonusRef = StreakBonus(NextStreak());
    return report;
}

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(EnableDailyRewardsCmd, "meta_sim_commands.enable_daily_rewards")
void EnableDailyRewardsCmd::Apply(MetaSimulation& sim) const { sim.DailyRewards()->SetInitialClaimDelayTime(); }

QZ_COMMAND(ClaimDailyRewardCmd, "meta_sim_commands.claim_daily_reward")
void ClaimDailyRewardCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{
        .Cat01 = "daily_reward", .Cat02 = std::string(sim.DailyRewards()->Proto()->ProtoName()), .Name = "0"});
}
void ClaimDailyRewardCmd::Apply(MetaSimulation& sim) const {
    sim.DailyRewards()->Claim();
    sim.Publish(GenericQuestUpdate{"claim_daily_reward"});
}

} // namespace Brackwen::Sim::Meta::Commands
