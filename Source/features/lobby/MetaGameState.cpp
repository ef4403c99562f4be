#include "features/lobby/MetaGameState.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/Screen.h"
#include "features/consent/TermsOfServiceDataProvider.h"
#include "features/quests/EndedQuests.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "features/services/engagement/WyCorvathManager.h"
#include "features/store/InAppPurchases.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/Synchronizer.h"
#include "screens/ui/panels/SceneProvider.h"
#include "session/LoginServices.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/PhoneSdks.h"
#include "session/diagnostics/ExceptionManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Sim::ClientEventDomains::Presentation;

static constexpr const char* cLoadedEvent = "MetaGameState";

MetaGameState::MetaGameState(const Ref<NavState>& frontEnd, const Ref<Container>& services)
    : LoadingState(frontEnd, {}, {}, services) {}

Ref<MetaSimulation> MetaGameState::Sim() const {
    return Services()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
}

Ref<ProtoMiscellaneous> MetaGameState::Misc() const {
    return Services()->Resolve<IProtoResolver>()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
}

void MetaGameState::OnEnter(const Ref<Object>& intent) {
    QzLogger::LogNormal(LOG_CHANNEL, "OnEnter");
    const Ref<Container> services = Services();
    services->Resolve<Synchronizer>()->RegisterSyncEvent(
        cLoadedEvent, [this] { StepComplete(); }, 2);
    const auto popupLobby = New<PopupLobby>(services);
    popupLobby->IsInRound = [self = WeakTo(this)] {
        const Ref<MetaGameState> lobby = self.Lock();
        return lobby && lobby->_visit && lobby->_visit->IsInRound();
    };
    popupLobby->IsInStreet = [self = WeakTo(this)] {
        const Ref<MetaGameState> lobby = self.Lock();
        return lobby && lobby->_currentSubstate == MetaGameSubState::Territory && !lobby->_isChangingSubstate &&
               !(lobby->_visit && (lobby->_visit->HasCasino() || lobby->_visit->IsLeavingStreet()));
    };
    _popups = services->Create<PopupManagerDataProvider>();
    _popups->Initialize(New<PopupManagerIntent>(popupLobby));
    UI().DataProvidingService->AddDataProvider(_popups);
    LoadingState::OnEnter(intent);
    Screen::Of(UI()).Input.TakesSeveralFingers = Misc()->TerritoryMultitouchEnabled;
    _lastLPIntervalReward = Sim()->Now().ToDateTime();
    Actions().TryTriggerAction("post_login");

    const auto hudIntent = New<MetaHudIntent>();
    hudIntent->Title = "Territory";
    _hud = services->Create<MetaHUDDataProvider>();
    _hud->Initialize(hudIntent);
    UI().DataProvidingService->AddDataProvider(_hud);
    _data = services->Create<MetaGameDataProvider>();
    _data->Initialize(New<MetaGameIntent>());
    UI().DataProvidingService->AddDataProvider(_data);
    _dialogs = New<SystemDialogs>(*services);
    AskForAgreement(*services, RefTo<ILoadingState>(this));
    ListenToActions();

    _territory = New<TerritorySubstate>(std::vector<std::string>{"Territory", "MetaHUD", "NavigationHUD"}, services);
    _territory->MarkTownSeen = [this] { Commands().Dispatch(New<SeenTownCmd>()); };
    _territory->Init([this] { OnSubstateInitialized(); });
    _quests = New<QuestsSubstate>(services);
    _quests->Init([this] { OnSubstateInitialized(); });
    _guilds = New<GuildsSubstate>(services);
    _guilds->Init();

    _visit = New<CasinoVisit>(services, _popups);
    _visit->StartListening();

    _shortages = New<Shortages>(services, _popups);
    _shortages->StartListening();
    _news = New<LiveEventNews>(services); // created now, because new mail may be found while the lobby loads
    ListenToEvents();
    ActivateGiftOfTheDay();
    Actions().TryTriggerAction("send_performance_metric");
    services->Resolve<QzHexabondManager>()->TrackPlayer(
        Sim()->Player()->Level(), Sim()->Resources()->At(HardCodedProtoIDs::Resources::Chips)->Current());
    if (services->Has<IContentPatches>()) services->Resolve<IContentPatches>()->SetupDCCAfterLoginSuccess();
    QzLogger::LogNormal(LOG_CHANNEL, "OnEnter End");
}

void MetaGameState::OnLeave() {
    LoadingState::OnLeave();
    _dialogs = {};
    _visit->StopListening();
    _shortages->StopListening();
    _news->StopListening();
    _territory->Cleanup();
    _quests->Cleanup();
    _guilds->Cleanup();
    UI().DataProvidingService->RemoveDataProvider(_data);
    UI().DataProvidingService->RemoveDataProvider(_hud);
    UI().DataProvidingService->RemoveDataProvider(_popups);
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void MetaGameState::Load() {
    ForgetTask(CheckForRewards());
    ForgetLoading(LoadSessionAssets());
    ForgetLoading(LoadDrevaskStrip());
}

// The game can't run without the loaded assets, so a failure forces a restart.
void MetaGameState::ForgetLoading(Task<> loading) {
    ForgetTask(DeferredClient::Then(std::move(loading), [self = RefTo(this)](const Task<>& loaded) {
        if (loaded.HasSucceeded()) return self->StepComplete();
        self->Services()->Resolve<ExceptionManager>()->HandleException(loaded.Failure(),
                                                                       ExceptionPresentation::ForceReset);
    }));
}

Task<> MetaGameState::LoadSessionAssets() {
    const Ref<Container> services = Services();
    if (services->Has<IAssetDownloads>()) co_await services->Resolve<IAssetDownloads>()->LoadSessionAssets(Sim());
}

// Asks the server for unclaimed rewards. The first popups depend on its answers, so popups and notices wait for them.
// The city opens in the meantime.
Task<> MetaGameState::CheckForRewards() {
    const Ref<Object> popupHold = HoldPopups(Actions());
    Services()->Resolve<ToasterManager>()->PauseToasters(popupHold);
    const Task<> checks[] = {_popups->Lobby()->Rewards->Check(), _popups->Lobby()->LastSeason->Check()};
    for (const Task<>& checked : checks) {
        co_await checked.End();
        if (checked.HasFailed()) QzLogger::LogWarning(LOG_CHANNEL, "{0}", checked.Failure());
    }
}

Task<> MetaGameState::LoadDrevaskStrip() {
    const std::string scene = Misc()->DefaultDrevaskStripScene();
    if (!co_await Services()->Resolve<BrackwenSceneProvider>()->FetchSceneAsync(scene))
        throw InvalidOperationException("The city " + scene + " can't be loaded.");
}

// The territory's panels and the quests' panels are one loading step each. A third step completes when both are loaded.
void MetaGameState::OnSubstateInitialized() {
    StepComplete();
    Services()->Resolve<Synchronizer>()->TriggerSyncEvent(cLoadedEvent);
}

void MetaGameState::InitAfterLoad() {
    QzLogger::LogNormal(LOG_CHANNEL, "InitAfterLoad");
    EnterSubstate(_currentSubstate);
    for (const char* action : {"update_pips", "session_start"}) Actions().TryTriggerAction(action);
    _news->AnnounceMissedEvents();
    ForgetTask(NotifyWhenPricesLoaded());
    ClaimLoginReward();
    if (MayEnterCity(*Services())) LoadingScreen()->Hide();
    UI().HideLightLoadingScreen();
    Actions().TryTriggerAction("after_load_finish");
}

// Triggers "load_iap_product_complete" when prices are available. Content can use this action to open offers for real
// money.
Task<> MetaGameState::NotifyWhenPricesLoaded() {
    if (const auto store = Services()->TryResolve<IInAppPurchases>())
        while (!store->ProductsRequestComplete()) co_await Yield();
    _data->MetaGameData->IsIAPProductReady->Set(true);
    if (_visit->IsInRound() || UI().StackPanelManager->IsPanelActive("PowerupRollPanel")) co_return;
    Actions().TryTriggerAction("load_iap_product_complete");
}

// Claims the login reward for players who were already signed in to the social network.
void MetaGameState::ClaimLoginReward() const {
    const auto login = Services()->TryResolve<ISocialLogin>();
    if (login && login->IsLoggedIn() && !Sim()->HasClaimedFacebookReward)
        Actions().TryTriggerAction("claim_facebook_rewards", false);
}

// Does nothing during a round, because the player may tap notices that would change the state. Re-enters the current
// substate only if `page` is set.
void MetaGameState::ChangeState(MetaGameSubState newState, const std::string& page) {
    if (_visit->IsInRound() || (newState == _currentSubstate && page.empty())) return;
    _isChangingSubstate = true; // otherwise, closing a popup would open the next one
    LeaveSubstate(_currentSubstate);
    _isChangingSubstate = false;
    EnterSubstate(newState, page);
}

void MetaGameState::LeaveSubstate(MetaGameSubState state) {
    switch (state) {
    case MetaGameSubState::Territory: return _territory->LeaveSubstate();
    case MetaGameSubState::Quests: return _quests->LeaveSubstate();
    case MetaGameSubState::Guild:
        _guilds->LeaveSubstate();
        Actions().TryTriggerAction("update_pips"); // the player has seen the club's news
        return;
    case MetaGameSubState::Gacha: return;
    }
}

void MetaGameState::EnterSubstate(MetaGameSubState state, const std::string& page) {
    _data->MetaGameData->ChangeState(state);
    switch (state) {
    case MetaGameSubState::Territory:
        _territory->EnterSubstate();
        PublishTransition("enter_territory", _territory->GetPanel());
        if (_currentSubstate == MetaGameSubState::Guild) Actions().TryTriggerAction("leave_clubs");
        Actions().TryTriggerAction("territory_state_entry");
        break;
    case MetaGameSubState::Quests:
        _quests->EnterSubstate(page);
        PublishTransition("enter_quests", _quests->GetPanel());
        break;
    case MetaGameSubState::Guild:
        Services()->Resolve<QzAudioManager>()->SetMusic("music_club_zidor");
        _guilds->EnterSubstate(page);
        PublishTransition("enter_guilds", _guilds->GetPanel());
        Actions().TryTriggerAction("enter_clubs");
        break;
    case MetaGameSubState::Gacha: break;
    }
    const Ref<Container> services = Services();
    if (services->Has<IUITelemetry>())
        services->Resolve<IUITelemetry>()->ScreenTransition(TextOf(_currentSubstate), TextOf(state));
    _currentSubstate = state;
    Actions().TryTriggerAction("change_sub_state_panel", state);
}

void MetaGameState::PublishTransition(const char* transition, BrackwenPanel* panel) const {
    PublishGlobal(Presentation(), NavStateTransitionEvent{.Transition = transition});
    if (panel) PublishGlobal(Presentation(), UIPanelShownEvent{{RefTo<PanelBase>(panel)}});
}

// Starts the new day, regardless of the open screen. A round in progress is finished first, because it still counts for
// the previous day's quests. Quests that end during the round are paid out immediately, because the game may be closed
// before the round ends.
static Task<> BeginNewDay(MetaServices services, Ref<CasinoVisit> visit) {
    std::vector<GeneratedLoot> loot;
    while (visit->IsInRound()) {
        co_await Yield();
        co_await ClaimEndedQuests(services, loot);
    }
    co_await services.Commands->CheckAndDispatchAsync(New<NewDayStartedCmd>());
    ShowRewards(services, Sim::AggregateLoot(loot), UILayerId::CelebrationLayer); // above the lobby's dialogs
}

void MetaGameState::OnUpdate(float seconds) {
    LoadingState::OnUpdate(seconds);
    GrantScheduledLP();
    if (!Loaded() || !Sim()->NewDayEventScheduler()->IsNextDay() || (_newDay && !_newDay.HasEnded())) return;
    _newDay = BeginNewDay(MetaServices(*Services()), _visit);
    ForgetTask(_newDay);
}

// Players get loyalty points at regular intervals while they play. The extra seconds prevent a device whose clock is
// fast from requesting them too early. Newly signed-in players get their first points immediately. This registers them
// with the loyalty service, so that they can buy rewards.
void MetaGameState::GrantScheduledLP() {
    const Ref<MetaSimulation> sim = Sim();
    const Ref<ProtoMiscellaneous> misc = Misc();
    const bool isGuest = Services()->Resolve<IAuthService>()->IsGuest();
    const bool isNewMember = Loaded() && !isGuest && sim->Loyalty()->IsAnonymousAccount();
    const bool isDue =
        sim->TotalLPIntervalsGranted < misc->LPRewardTotalIntervals &&
        sim->Now().ToDateTime() - _lastLPIntervalReward >= misc->LPRewardInterval + TimeSpan::FromSeconds(5);
    if (_isGrantingLP || (!isNewMember && !isDue)) return;
    _isGrantingLP = true;
    const auto granting = Commands().CheckAndDispatchAsync(New<GrantScheduledLPCmd>(isGuest));
    ForgetTask(DeferredClient::Then(granting, [isNewMember, self = RefTo(this)](const Task<bool>& granted) {
        self->_isGrantingLP = false;
        if (!granted.HasSucceeded() || !granted.Result()) return;
        self->_lastLPIntervalReward = self->Sim()->Now().ToDateTime();
        if (isNewMember) self->Services()->Resolve<WyCorvathManager>()->FetchPlayerState(); // informs the service
    }));
}

} // namespace Brackwen::Client
