#pragma once
// The data behind the lobby: which part of it is shown, what is locked, what waits for the player, and the bonuses to
// collect there.
//
//     const auto lobby = container->Create<MetaGameDataProvider>();
//     lobby->Initialize(metaGameIntent);                              // with the part that is shown first
//     dataProvidingService->AddDataProvider(lobby);
//     lobby->MetaGameData->ChangeState(MetaGameSubState::Quests);
//
//     {"type": "VisibilityBinder", "DataKey": "MetaGameData._isCollectReady", "Target": "Collect/Button"}
//
// Buttons trigger "claim_time_bonus" and similar actions, which LobbyRewards.cpp handles. "update_pips" refreshes what
// is locked and what waits for the player, except for mail, which has "update_mailbox".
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
    Own<BoolModel> _isOnline; // there is a server
    Own<BoolModel> _hasClubs; // this game has clubs

    // Pips and locks.
    Own<IntModel> _pipQuests, _pipCollections, _newMailMessages;
    Own<BoolModel> _pipMinigames, _pipClub;
    Own<BoolModel> _isNavBarLocked, _isTasksLocked, _isMinigamesLocked, _isClubLocked, _isCollectionsLocked,
        _isChipDripLocked;

    // What the player has, by the names of the resources. The amounts grow as rewards are shown.
    Own<DictionaryModel<IntModel>> _resources;
    Own<IntModel> _currentSweepstakeEntries, _currentGoldTickets;

    // Chips for coming back.
    Own<BoolModel> _isCollectLocked; // despite its name, true if the feature is available
    Own<BoolModel> _isCollectReady;
    Own<StringModel> _timeBonusWelcome; // empty unless chips are waiting for the player
    Ref<TimerModel> _timeBonusCountdown;
    Own<IntModel> _chipsToAward, _bonusStarLevelChips, _currentChips;
    Own<LootVomitModel> _timeBonusLootVomit;

    // Loyalty points.
    Own<BoolModel> _lpCappedForDay;
    Own<IntModel> _nextLPGain, _totalLP;
    Own<LootVomitModel> _lpRewardLootVomit;
    Ref<TimerModel> _nextLPRewardProgress;

    // Active boosts. The last two belong to live events, which may have their own icons for them.
    Own<BoolModel> _daubHintsActive, _autoDaubActive, _eventBoostActive, _passPointBoostActive;
    Ref<TimerModel> _daubHintsTime, _autoDaubTime, _eventBoostTime, _passPointBoostTime;
    Own<SpriteModel> _eventBoostIcon, _passPointBoostIcon;
    Own<StringModel> _eventBoostTitle, _eventBoostDescription, _boostTitleName;
    Own<StringModel> _passPointBoostTitle, _passPointBoostDescription, _passPointBoostTitleName;

    Own<BoolModel> IsIAPProductReady, _batterySaverEnabled{true};
    Ref<AdmonPresentationController> _admonPresentation; // a reward for a video

private:
    void Listen();
    void OnUpdatePips();
    void UpdateQuestPip();
    void UpdateGlobalPowerupTimers();
    void TakeOverAppReviewState();
    void UpdateLP();
    void UpdateUnreadMailCount();
    void OnLootGranted(const LootGrantedEvent& granted);

    // Bonuses and dialogs.
    Task<> OnClaimTimeBonus();
    Task<> OnAwardLowChipBonus();
    void CelebrateChips(int32_t chips);
    void OnGainLPCelebration(int32_t amount);
    void OnLoggedIn();
    void GoOnLoggedIn();
    Task<> ClaimLoginReward(bool restartsAfterwards);
    void OnShowStarBonusInfo();
    void OnTappedLockedFeature();
    void OnEnterCollections(const Value& casino, UILayerId layer);
    void RestartApp();

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<ProtoMiscellaneous> _misc;
    const Ref<ILobbyNews> _news; // this one and the next may be null
    const Ref<ISocialLogin> _login;
    const Ref<WeakToken> _removalToken = New<WeakToken>();
    Subscriber _subscriber;
    ActionSubscriber _actions, _roundsEnd;
    Ref<AdventurePoint> _viewedCasino; // the one that the camera showed last
};

class MetaGameDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<MetaGameDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a MetaGameIntent; InvalidCastException for any other

    Ref<MetaGameDataModel> MetaGameData;
    Ref<EventHUDDataModel> EventHUDData;
};

} // namespace Brackwen::Client
