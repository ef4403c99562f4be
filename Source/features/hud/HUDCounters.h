#pragma once
// The HUD's animated counters: chips, diamonds, vouchers, gold tickets, experience and stars. Players own a reward
// before it has flown to the HUD, so the counters only change when an action is triggered:
//
//     actions->TriggerAction("increment_HUD_chips", IncrementHUDParam{1.5f});       // counts to the current amount
//     actions->TriggerAction("increment_HUD_chips", IncrementHUDParam{1.5f, 500});  // raises the target by 500
//     actions->TriggerAction("increment_HUD_xp", IncrementHUDParam{1});             // can pass several levels
//     actions->TriggerAction("update_hud_resources_instant");                       // updates all counters immediately
//
// Each change triggers an action such as "HUD_chips_changed" with the difference. When chips reach the HUD,
// "HUD_chips_spin_grow" is triggered with the type of their flight. In response, the counters trigger "HUD_chips_grow"
// for large rewards and "HUD_chips_spin" for small ones.
#include "features/MetaServices.h"
#include "features/hud/CountUp.h"
#include "game/loot/providers/LootProvider.h"
#include "game/player/ProtoPlayer.h"
#include "game/resources/Payments.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class HUDCounters : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    static void Describe(DescriptionOf<HUDCounters>& type);
    void Update() override;

    Own<IntModel> chips, diamonds, vouchers, goldTickets;

    Own<IntModel> playerLevel;
    Own<BoundedNumberModel> playerLevelProgression{0, 0, 0}; // Current is a percentage, Max an amount of experience
    Own<FloatModel> playerLevelProgressionFill, percentTillNextLevel;
    Own<BoolModel> playerIsMaxLevel; // the player has reached the last level, and the bar stays full
    Own<BoolModel> xpBarAnimating, showLevelUpPopup;
    Own<IntModel> levelUpChipsLoot;
    Own<LootVomitModel> levelUpLootVomit;

    Own<BoolModel> showNextLevelAwards;
    Own<IntModel> nextLevelChipsLoot;
    Own<ArrayModel> nextLevelLoot; // AwardItemModels

    Own<IntModel> playerStarLevel;
    Own<BoolModel> playerIsMaxStarLevel;
    Own<ArrayModel> currentStarLevelRewards, nextStarLevelRewards; // GeneratedLootItemDatas: daily and hourly bonus

protected:
    explicit HUDCounters(const MetaServices& services);
    void ListenForCounters();
    void AddCollected(const LootProviderCollectedEvent& collected); // adds the rewards from a LootProvider
    void ShowOwnedAmounts();                                        // sets all counters to the player's amounts

    const MetaServices _services;
    ActionSubscriber _actions;

private:
    struct Counter {
        Ref<IntModel> shown;
        int32_t resource;
        const char *increment, *changed, *sound;
        bool isAnimated = true;
        int32_t target = 0;
        CountUp countUp = {};
    };
    void Increment(Counter& counter, const IncrementHUDParam& by);
    void StartCounting(Counter& counter, float seconds);
    void UpdateImmediately();
    void SpinChips(const ActionParams& flight) const;

    void IncrementXP(const IncrementHUDParam& by);
    void ShowXP(int32_t xp, bool reachesLevels);
    void ShowProgress(int32_t xp);
    void SetLevelData();
    void CelebrateLevel();
    void AddLevelUpChips();
    void ShowNextLevelAwards();

    void SetStarLevelData();
    Ref<ModelBase> StarBonus(int32_t chips, const std::string& when, int32_t tapTip) const;

    const Ref<ProtoPlayer> _levels;
    std::vector<Counter> _counters;
    int32_t _lastUpdatedXP = 0; // the experience that the bar shows
    int32_t _levelChips = 0;    // chips for new levels that the counter doesn't include yet
    CountUp _xp;
};

} // namespace Brackwen::Client
