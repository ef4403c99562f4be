#pragma once
// The numbers in the HUD that count up: chips, diamonds, vouchers, gold tickets, experience and stars. The player owns
// a reward before it flies to the HUD; the numbers only change when an action is triggered:
//
//     actions->TriggerAction("increment_HUD_chips", IncrementHUDParam{1.5f});       // to the current amount, in 1.5 s
//     actions->TriggerAction("increment_HUD_chips", IncrementHUDParam{1.5f, 500});  // raises the last target by 500
//     actions->TriggerAction("increment_HUD_xp", IncrementHUDParam{1});             // maybe through several levels
//     actions->TriggerAction("update_hud_resources_instant");                       // all of them, immediately
//
// Each change triggers an action such as "HUD_chips_changed" with the difference. "HUD_chips_spin_grow" is triggered
// when chips reach the HUD: depending on the type of their flight, the counter spins ("HUD_chips_spin") or also grows
// ("HUD_chips_grow").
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
    Own<BoundedNumberModel> playerLevelProgression{0, 0, 0}; // Current is in percent, but Max in experience
    Own<FloatModel> playerLevelProgressionFill, percentTillNextLevel;
    Own<BoolModel> playerIsMaxLevel; // there is no next level, and the bar stays full
    Own<BoolModel> xpBarAnimating, showLevelUpPopup;
    Own<IntModel> levelUpChipsLoot;
    Own<LootVomitModel> levelUpLootVomit;

    Own<BoolModel> showNextLevelAwards;
    Own<IntModel> nextLevelChipsLoot;
    Own<ArrayModel> nextLevelLoot; // AwardItemModels

    Own<IntModel> playerStarLevel;
    Own<BoolModel> playerIsMaxStarLevel;
    Own<ArrayModel> currentStarLevelRewards, nextStarLevelRewards; // GeneratedLootItemDatas: daily, then hourly

protected:
    explicit HUDCounters(const MetaServices& services);
    void ListenForCounters();
    void AddCollected(const LootProviderCollectedEvent& collected); // adds loot that came with time
    void ShowOwnedAmounts();                                        // sets all counters immediately

    const MetaServices _services;
    ActionSubscriber _actions;

private:
    struct Counter {
        Ref<IntModel> shown;
        int32_t resource;
        const char *increment, *changed, *sound;
        bool rolls = true;
        int32_t target = 0;
        CountUp way = {};
    };
    void Increment(Counter& counter, const IncrementHUDParam& by);
    void Run(Counter& counter, float seconds);
    void CatchUp();
    void SpinChips(const ActionParams& flight) const;

    void IncrementXP(const IncrementHUDParam& by);
    void ShowXP(int32_t xp, bool reachesLevels);
    void ShowProgress(int32_t xp);
    void SetLevelData();
    void CelebrateLevel();
    void CreditLevels();
    void ShowNextLevelAwards();

    void SetStarLevelData();
    Ref<ModelBase> StarBonus(int32_t chips, const std::string& when, int32_t tapTip) const;

    const Ref<ProtoPlayer> _levels;
    std::vector<Counter> _counters;
    int32_t _lastUpdatedXP = 0; // the experience that the bar shows
    int32_t _levelChips = 0;    // chips for new levels, which the counter doesn't show yet
    CountUp _xp;
};

} // namespace Brackwen::Client
