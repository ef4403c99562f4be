#pragma once
// Data for the daily reward: the basic reward, and the bonuses for consecutive days and for the player's stars.
//
//     panels->ActivatePanel("DailyRewardDialog", UILayerId::LocalPopupLayer,
//                           {{&TypeOf<DailyRewardDataProvider>(), New<DailyRewardIntent>()}});
//
// Sending "Submit" to "_dailyRewardData" claims the reward, makes it fly to the HUD, and then triggers
// "close_daily_reward". If there is nothing to claim, "close_daily_reward" is triggered immediately.
#include "features/MetaDataProvider.h"
#include "features/people/People.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class DailyRewardData final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    explicit DailyRewardData(const MetaServices& services);
    static void Describe(DescriptionOf<DailyRewardData>& type);
    void OnAdd() override;
    void OnRemove() override;
    void Update() override; // updates the reward if the streak ends while the dialog is open
    // "Submit" claims the reward. "show_tap_tip" explains it.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<BoolModel> _claimButtonInteractive{true};
    Ref<DateTimeModel> _nextCollectTime;
    Own<IntModel> _numConsecutiveDays; // length of the streak, including today
    Own<IntModel> _bonusStarLevelChips, _totalStarlevel, _rewardLevel;
    Own<PlayerPortraitModel> _playerPortrait;
    Own<LootVomitModel> _lootVomitModel;
    Own<StringModel> _unmodifiedReward, _modifiedReward, _streakReward; // one line per resource
    Own<BoolModel> _hasStreak;
    Own<StringModel> _streakFriendlyDescription;

private:
    void ShowReward();
    Task<> Claim();
    void ShowTapTip(const char* id, int32_t message);

    const MetaServices _services;
    std::vector<GeneratedLoot> _modifiedGeneratedLoot; // the rewards that the player will get
    ActionSubscriber _actions;
};

class DailyRewardDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<DailyRewardDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    bool HasStreak() const { return _dailyRewardData && _dailyRewardData->_hasStreak->Value(); }

    Ref<DailyRewardData> _dailyRewardData;
};

} // namespace Brackwen::Client
