#pragma once
// The lobby: the screens that players see after login and between rounds. It shows the casino map, the quests or the
// clubs, and takes the player into a casino's rooms and back.
//
//     lobby->ChangeState(MetaGameSubState::Quests);
//     actions->TriggerAction("enter_territory_state");            // as buttons do; see LobbyActions.cpp
//
// FrontEndState creates the lobby and enters it after login.
#include "features/hud/MetaHUDDataProvider.h"
#include "features/lobby/CasinoVisit.h"
#include "features/lobby/GuildsSubstate.h"
#include "features/lobby/LiveEventNews.h"
#include "features/lobby/MetaGameDataProvider.h"
#include "features/lobby/QuestsSubstate.h"
#include "features/lobby/Shortages.h"
#include "features/lobby/SystemDialogs.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "game/MetaSimulation.h"
#include "game/player/PlayerEvents.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/navigation/Intents.h"
#include "screens/navigation/LoadingState.h"
#include "screens/navigation/TerritorySubstate.h"
#include "session/AppStateChangedEvent.h"

namespace Brackwen::Client {

class MetaGameState final : public LoadingState {
public:
    static constexpr const char* LOG_CHANNEL = "MetaGameState";

    MetaGameState(const Ref<NavState>& frontEnd, const Ref<Container>& services);

    MetaGameSubState CurrentSubstate() const noexcept { return _currentSubstate; }
    void ChangeState(MetaGameSubState newState, const std::string& page = {}); // a page of the quests or clubs

    int32_t NumberOfLoadSteps() const override { return 5; }

protected:
    void OnEnter(const Ref<Object>& intent) override;
    void OnLeave() override;
    void OnUpdate(float seconds) override;
    void Load() override;
    void InitAfterLoad() override;

private:
    Ref<MetaSimulation> Sim() const;
    Ref<ProtoMiscellaneous> Misc() const;
    UIActionRegistry& Actions() const { return *UI().UIActionRegistry; }
    DeferredClient::CommandDispatcher& Commands() const {
        return *Services()->Resolve<DeferredClient::CommandDispatcher>();
    }

    // Loading.
    Task<> LoadSessionAssets();
    Task<> CheckForRewards();
    Task<> LoadDrevaskStrip();
    void ForgetLoading(Task<> loading);
    void OnSubstateInitialized();

    void EnterSubstate(MetaGameSubState state, const std::string& page = {});
    void LeaveSubstate(MetaGameSubState state);
    void PublishTransition(const char* transition, BrackwenPanel* panel) const;
    void GrantScheduledLP();
    Task<> NotifyWhenPricesLoaded();
    void ClaimLoginReward() const;

    // Actions triggered by buttons and screens (LobbyActions.cpp).
    void ListenToActions();
    void OnEnterTerritory();
    void OnEnterQuests(const Value& page);
    void OnExitQuests();
    void EnterClubs(const std::string& page);
    void OnEnterSlots();
    void OnLeaveSlots() { Actions().TryTriggerAction("leave_slots_state"); }
    void EnterStore(const std::string& category);
    void OnCloseStore() { Actions().TryTriggerAction("exit_shop"); }
    void OnOpenDialog(const Value& panel);
    void OnShowEventPage(const EventPopupParam& param);
    void OnViewLPStore(const Value& request); // "show_ad" explains the store, "show_store" opens it
    void OnRankUpDone();
    void OnPopupsDone();
    void OnClaimTimeBonus() { _hud->MetaHudData->showCollectHighlight->Set(false); }
    void OnZoomOutInitiated();
    // Returns whether the player meets the requirement. If not, shows a tip that explains why.
    bool CheckUnlocked(const ProtoMiscellaneous::Requirement& requirement, const char* tapTipId) const;

    // Events of the simulation and of the application (LobbyEvents.cpp).
    void ListenToEvents();
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void OnLevelUp(const PlayerLevelUpEvent&);
    void OnNewDay(const NewDayEvent& event);
    void CheckEnableDailyRewards();
    void ActivateGiftOfTheDay();

    MetaGameSubState _currentSubstate = MetaGameSubState::Territory;
    bool _isChangingSubstate = false;
    Ref<TerritorySubstate> _territory;
    Ref<QuestsSubstate> _quests;
    Ref<GuildsSubstate> _guilds;
    Ref<PopupManagerDataProvider> _popups;
    Ref<CasinoVisit> _visit;
    Ref<Shortages> _shortages;
    Ref<LiveEventNews> _news;
    Ref<MetaHUDDataProvider> _hud;
    Ref<MetaGameDataProvider> _data;
    Ref<SystemDialogs> _dialogs;
    Subscriber _subscriber;
    ActionSubscriber _actions;

    int32_t _loyaltyAdPanelId = -1;
    DateTime _lastLPIntervalReward;
    bool _isGrantingLP = false;
    Task<> _newDay; // completes when the new day has started
};

} // namespace Brackwen::Client
