#pragma once
// The lobby's screen data: the visible section, locked features, news for the player, and bonuses to collect.
//
//     const auto lobby = container->Create<MetaGameDataProvider>();
//     lobby->Initialize(metaGameIntent);                              // selects the section that is shown first
//     dataProvidingService->AddDataProvider(lobby);
//     lobby->MetaGameData->ChangeState(MetaGameSubState::Quests);
//
//     {"type": "VisibilityBinder", "DataKey": "MetaGameData._isCollectReady", "Target": "Collect/Button"}
//
// Buttons trigger actions such as "claim_time_bonus" (see LobbyRewards.cpp). "update_pips" refreshes the locks and the
// notification badges. "update_mailbox" refreshes the number of unread messages.
#include "core/events/Subscriber.h"
#include "core/weak/WeakToken.h"
#include "features/MetaDataProvider.h"
#include "features/ads/AdmonPresentationController.h"
#include "features/lobby/EventHUDDataModel.h"
#include "features/lobby/LobbyServices.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/loot/LootEvents.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class MetaGameDataModel final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    MetaGameDataModel(const Ref<Container>& services, MetaGameSubState shownSubstate);
    static void Describe(DescriptionOf<MetaGameDataModel>& type);

    void ChangeState(MetaGameSubState newState);
    void Update() override;
    void OnRemove() override;

    Own<BoolModel> _showTerritory{true}, _showTerritoryUI{true}, _showQuests, _showGuilds;
    Own<BoolModel> _isOnline;        // false if the game runs without a server
    Own<BoolModel> _hasLoyaltyStore; // false if the game runs without a server, or without a key for the store
    Own<BoolModel> _hasClubs;        // whether clubs are available

    // Notification badges (pips) and locks.
    Own<IntModel> _pipQuests, _pipCollections, _newMailMessages;
    Own<BoolModel> _pipMinigames, _pipClub;
    Own<BoolModel> _isNavBarLocked, _isTasksLocked, _isMinigamesLocked, _isClubLocked, _isCollectionsLocked,
        _isChipDripLocked;

    // The player's resources, by name. The amounts increase when rewards are shown.
    Own<DictionaryModel<IntModel>> _resources;
    Own<IntModel> _currentSweepstakeEntries, _currentGoldTickets;

    // The time bonus: free chips at regular intervals.
    Own<BoolModel> _isCollectLocked; // despite its name, true if the feature is available
    Own<BoolModel> _isCollectReady;
    Own<StringModel> _timeBonusWelcome; // empty unless a bonus is waiting for the player
    Ref<TimerModel> _timeBonusCountdown;
    Own<IntModel> _chipsToAward, _bonusStarLevelChips, _currentChips;
    Own<LootVomitModel> _timeBonusLootVomit;

    // Loyalty points.
    Own<BoolModel> _lpCappedForDay;
    Own<IntModel> _nextLPGain, _totalLP;
    Own<LootVomitModel> _lpRewardLootVomit;
    Ref<TimerModel> _nextLPRewardProgress;

    // Active boosts. Live events may have their own icons for the event boost and the pass point boost.
    Own<BoolModel> _daubHintsActive, _autoDaubActive, _eventBoostActive, _passPointBoostActive;
    Ref<TimerModel> _daubHintsTime, _autoDaubTime, _eventBoostTime, _passPointBoostTime;
    Own<SpriteModel> _eventBoostIcon, _passPointBoostIcon;
    Own<StringModel> _eventBoostTitle, _eventBoostDescription, _boostTitleName;
    Own<StringModel> _passPointBoostTitle, _passPointBoostDescription, _passPointBoostTitleName;

    Own<BoolModel> IsIAPProductReady, _batterySaverEnabled{true};
    Ref<AdmonPresentationController> _admonPresentation; // rewards for watching videos

private:
    void Listen();
    void OnUpdatePips();
    void UpdateQuestPip();
    void UpdateGlobalPowerupTimers();
    void MigrateAppReviewState();
    void UpdateLP();
    void UpdateUnreadMailCount();
    void OnLootGranted(const LootGrantedEvent& granted);

    // Bonuses and dialogs.
    Task<> OnClaimTimeBonus();
    Task<> OnAwardLowChipBonus();
    void CelebrateChips(int32_t chips);
    void OnGainLPCelebration(int32_t amount);
    void OnLoggedIn();
    void FinishLogin();
    Task<> ClaimLoginReward(bool restartsAfterwards);
    void OnShowStarBonusInfo();
    void OnTappedLockedFeature();
    void OnEnterCollections(const Value& casino, UILayerId layer);
    void RestartApp();

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<ProtoMiscellaneous> _misc;
    const Ref<ILobbyNews> _news;    // may be null
    const Ref<ISocialLogin> _login; // may be null
    const Ref<WeakToken> _removalToken = New<WeakToken>();
    Subscriber _subscriber;
    ActionSubscriber _actions, _roundEndActions;
    Ref<AdventurePoint> _viewedCasino; // the casino that the camera showed last
};

class MetaGameDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<MetaGameDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a MetaGameIntent; throws InvalidCastException otherwise

    Ref<MetaGameDataModel> MetaGameData;
    Ref<EventHUDDataModel> EventHUDData;
};

} // namespace Brackwen::Client
