#include "features/rewards/DailyRewardDataProvider.h"

#include "features/rewards/RewardFlights.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/PlayerStanding.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;

QZ_SCREEN_DATA(DailyRewardData, NamedModelCollection, _claimButtonInteractive, _nextCollectTime, _numConsecutiveDays,
               _bonusStarLevelChips, _totalStarlevel, _rewardLevel, _playerPortrait, _lootVomitModel, _unmodifiedReward,
               _modifiedReward, _streakReward, _hasStreak, _streakFriendlyDescription)

static std::string LinesOf(const std::vector<GeneratedLoot>& rewards) {
    std::string lines;
    for (const GeneratedLoot& loot : rewards)
        if (const auto resource = loot.ProtoAs<ProtoResource>())
            lines += Format(DeviceCulture(), "{0}<sprite={1}> {2:N0}", lines.empty() ? "" : "\n", resource->SpriteIndex,
                            loot.WholeAmount());
    return lines;
}

DailyRewardData::DailyRewardData(const MetaServices& services) : _services(services) {
    _nextCollectTime = New<DateTimeModel>(services.Time->CoordinatedNow() + TimeSpan::FromDays(1), services.Resolver,
                                          services.Time, false);
    _numConsecutiveDays->Set(services.Player->DailyRewards()->NextStreak() + 1);
    _totalStarlevel->Set(Sim::Meta::TotalStarLevel(*services.Player));
    _rewardLevel->Set(services.Player->Player()->Level());
    _playerPortrait->Set(*services.Player->Player(), *services.Resolver);
    ShowReward();
}

void DailyRewardData::ShowReward() {
    const DailyRewardsReport report = _services.Player->DailyRewards()->GetCollectReport();
    _modifiedGeneratedLoot.clear();
    const auto streak = report.StreakBonusRef.Proto();
    const FixedPointNumber multiplier = streak ? streak->BonusMultiplier : FixedPointNumber::One;
    std::vector<GeneratedLoot> streakRewards;
    for (GeneratedLoot loot : report.Awards) {
        if (loot.Type != LootType::Resource || !loot.HasAmount()) continue;
        const FixedPointNumber base = loot.Amount;
        if (loot.Proto.ProtoID() == Resources::Chips) {
            loot.Amount = (base + FixedPointNumber(report.StarLevelChipsBonus)) * multiplier;
            GeneratedLoot streakReward = loot;
            streakReward.Amount = loot.Amount - base - FixedPointNumber(report.StarLevelChipsBonus);
            if (loot.Amount > base) streakRewards.push_back(streakReward);
        }
        _modifiedGeneratedLoot.push_back(loot);
    }
    _unmodifiedReward->Set(LinesOf(report.Awards));
    _modifiedReward->Set(LinesOf(_modifiedGeneratedLoot));
    _streakReward->Set(LinesOf(streakRewards));
    _bonusStarLevelChips->Set(report.StarLevelChipsBonus);
    _hasStreak->Set(multiplier > FixedPointNumber::One);
    if (streak) _streakFriendlyDescription->Set(TextOf(streak->FriendlyDescription));
}

void DailyRewardData::OnAdd() {
    NamedModelCollection::OnAdd();
    _actions.On(_services.Actions, "show_star_bonus_tip", this,
                [](DailyRewardData& self) { self.ShowTapTip("DailyStarBonus", Strings::DailyRewardsStarTipsMessage); });
}

void DailyRewardData::OnRemove() {
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

void DailyRewardData::Update() {
    const int32_t day = _services.Player->DailyRewards()->NextStreak() + 1;
    if (_claimButtonInteractive->Value() && _numConsecutiveDays->Set(day)) ShowReward();
}

void DailyRewardData::ShowTapTip(const char* id, int32_t message) {
    const auto tip = New<GenericTapTipIntent>();
    tip->Message = _services.Text(message);
    _services.Panels().ActivateTapTip(id, tip);
}

bool DailyRewardData::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "Submit") {
        if (_claimButtonInteractive->Set(false)) DeferredClient::ForgetTask(Claim());
        return true;
    }
    if (actionName == "show_tap_tip") {
        ShowTapTip("DailyGift", Strings::DailyRewardsTipsMessage);
        return true;
    }
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

Task<> DailyRewardData::Claim() {
    const MetaServices services = _services;
    const bool isClaimed = !_modifiedGeneratedLoot.empty() &&
                           co_await services.Commands->CheckAndDispatchAsync(New<ClaimDailyRewardCmd>());
    if (isClaimed) {
        services.ReportTap("DailyRewardAcceptTap", "DailyRewardCollected");
        services.Audio->PostEvent("Play_stinger_ui_collect_reward");
        services.Audio->PostEvent("Play_ui_loot_vomit_level_01");
        for (const GeneratedLoot& loot : _modifiedGeneratedLoot) {
            _lootVomitModel->Set(FlightToHUD(loot, services.Actions));
            co_await Delay(*services.Clock, TimeSpan::FromMilliseconds(100));
        }
    }
    services.Actions->TryTriggerAction("close_daily_reward");
}

void DailyRewardDataProvider::Describe(DescriptionOf<DailyRewardDataProvider>& type) {
    using Self = DailyRewardDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("_dailyRewardData", &Self::_dailyRewardData);
}

void DailyRewardDataProvider::Initialize(const Ref<IIntent>&) { _dailyRewardData = New<DailyRewardData>(Services()); }

} // namespace Brackwen::Client
