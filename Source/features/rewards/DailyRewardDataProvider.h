#pragma once
// The daily reward: the day's basic reward, and what consecutive days and the player's stars add to it.
//
//     panels->ActivatePanel("DailyRewardDialog", UILayerId::LocalPopupLayer,
//                           {{&TypeOf<DailyRewardDataProvider>(), New<DailyRewardIntent>()}});
//
// Its button sends "Submit" to "_dailyRewardData": the player gets the reward, which flies to the HUD, and then
// "close_daily_reward" is triggered. If there is nothing to claim, that happens immediately.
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
    void Update() override; // the streak may end while the dialog is open
    // "Submit" claims the reward, "show_tap_tip" explains it.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<BoolModel> _claimButtonInteractive{true};
    Ref<DateTimeModel> _nextCollectTime;
    Own<IntModel> _numConsecutiveDays; // including today
    Own<IntModel> _bonusStarLevelChips, _totalStarlevel, _rewardLevel;
    Own<PlayerPortraitModel> _playerPortrait;
    Own<LootVomitModel> _lootVomitModel;
    Own<StringModel> _unmodifiedReward, _modifiedReward, _streakReward; // each resource on a line
    Own<BoolModel> _hasStreak;
    Own<StringModel> _streakFriendlyDescription;

private:
    void ShowReward();
    Task<> Claim();
    void ShowTapTip(const char* id, int32_t message);

    const MetaServices _services;
    std::vector<GeneratedLoot> _modifiedGeneratedLoot; // what the player will get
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
