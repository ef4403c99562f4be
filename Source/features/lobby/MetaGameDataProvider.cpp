#include "features/lobby/MetaGameDataProvider.h"

#include "core/config/QzConfig.h"
#include "engine/device/Preferences.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loyalty/Loyalty.h"
#include "game/mail/MailEvents.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/TimeBonus.h"
#include "game/time/CalendarEvents.h"
#include "screens/frame/TaskExtensions.h"
#include "session/mail/IMailClient.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using DeferredClient::ForgetTask;

QZ_SCREEN_DATA(MetaGameDataModel, NamedModelCollection, _showTerritory, _showTerritoryUI, _showQuests, _showGuilds,
               _isOnline, _hasLoyaltyStore, _hasClubs, _pipQuests, _pipCollections, _newMailMessages, _pipMinigames,
               _pipClub, _isNavBarLocked, _isTasksLocked, _isMinigamesLocked, _isClubLocked, _isCollectionsLocked,
               _isChipDripLocked, _resources, _currentSweepstakeEntries, _currentGoldTickets, _isCollectLocked,
               _isCollectReady, _timeBonusWelcome, _timeBonusCountdown, _chipsToAward, _bonusStarLevelChips,
               _currentChips, _timeBonusLootVomit, _lpCappedForDay, _nextLPGain, _totalLP, _lpRewardLootVomit,
               _nextLPRewardProgress, _daubHintsActive, _autoDaubActive, _eventBoostActive, _passPointBoostActive,
               _daubHintsTime, _autoDaubTime, _eventBoostTime, _passPointBoostTime, _eventBoostIcon,
               _passPointBoostIcon, _eventBoostTitle, _eventBoostDescription, _boostTitleName, _passPointBoostTitle,
               _passPointBoostDescription, _passPointBoostTitleName, IsIAPProductReady, _batterySaverEnabled,
               _admonPresentation)

MetaGameDataModel::MetaGameDataModel(const Ref<Container>& services, MetaGameSubState shownSubstate)
    : _container(services), _services(*services), _misc(_services.Content<ProtoMiscellaneous>(Misc)),
      _news(services->TryResolve<ILobbyNews>()), _login(services->TryResolve<ISocialLogin>()) {
    _admonPresentation = New<AdmonPresentationController>(services);
    ChangeState(shownSubstate);
    _isOnline->Set(!IsOffline(*services));
    const auto config = services->TryResolve<Config::QzConfig>();
    _hasLoyaltyStore->Set(_isOnline->Value() && config &&
                          !config->GetValue<std::string>("loyalty_store.api_key").empty());
    _hasClubs->Set(services->Has<IClubs>());
    const auto timer = [&](const std::string& whenReady = {}) {
        return New<TimerModel>(_services.Time, TimerModel::Window(), whenReady);
    };
    _timeBonusCountdown = timer(_services.Text(Strings::Collect));
    _timeBonusCountdown->Set(_services.Time->CoordinatedNow(), _services.Player->TimeBonus()->NextCollectionTime());
    const TimeBonus& bonus = *_services.Player->TimeBonus();
    _isCollectLocked->Set(bonus.IsFeatureAvailable());
    if (_services.Player->HasClaimedTimeBonus && bonus.ReadyToCollect())
        _timeBonusWelcome->Set(TextOf(bonus.Proto()->FriendlyReturnMessage));
    for (auto* time : {&_nextLPRewardProgress, &_daubHintsTime, &_autoDaubTime, &_eventBoostTime, &_passPointBoostTime})
        *time = timer();

    for (const auto& [id, resource] : *_services.Player->Resources())
        _resources->Add(resource->GetName(), New<IntModel>(resource->Current()));
    _currentChips->Set(_services.AmountOf(Resources::Chips));
    _currentGoldTickets->Set(_services.AmountOf(Resources::GoldTickets));
    _currentSweepstakeEntries->Set(_services.AmountOf(Resources::SweepstakeEntries));
    OnUpdatePips();
    UpdateUnreadMailCount();
    UpdateLP();
    UpdateGlobalPowerupTimers();
    MigrateAppReviewState();
    Listen();
}

void MetaGameDataModel::Listen() {
    using Self = MetaGameDataModel;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    // The player may return to the street with something new to claim.
    for (const char* action : {"update_pips", "drevask_strip_camera_zoom_out_initiated"})
        _actions.On(actions, action, this, &Self::OnUpdatePips);
    _actions.On(actions, "update_mailbox", this, &Self::UpdateUnreadMailCount);
    // Dialogs opened from the quests or clubs also trigger this action. The player then returns to the quests or clubs,
    // not to the territory.
    _actions.On(actions, "show_territory_ui", this, [](Self& self) {
        self._showTerritoryUI->Set(true);
        self._showTerritory->Set(!self._showQuests->Value() && !self._showGuilds->Value());
    });
    _actions.On(actions, "hide_territory_ui", this, [](Self& self) {
        self._showTerritory->Set(false);
        self._showTerritoryUI->Set(false);
    });
    _actions.On(actions, "claim_time_bonus", this, [](Self& self) { ForgetTask(self.OnClaimTimeBonus()); });
    _actions.On(actions, "award_low_chip_bonus", this, [](Self& self) { ForgetTask(self.OnAwardLowChipBonus()); });
    _actions.On(actions, "tapped_locked_feature", this, &Self::OnTappedLockedFeature);
    _actions.On(actions, "show_star_bonus_info", this, &Self::OnShowStarBonusInfo);
    _actions.On(actions, "drevask_strip_camera_viewing_casino", this, [](Self& self, const Value& casino) {
        if (casino.Is<AdventurePoint>()) self._viewedCasino = casino.As<Ref<AdventurePoint>>();
    });
    _actions.On(actions, "enter_collection_state", this,
                [](Self& self, const Value& casino) { self.OnEnterCollections(casino, UILayerId::LocalPopupLayer4); });
    _actions.On(actions, "enter_collection_state_from_clubs", this,
                [](Self& self, const Value& casino) { self.OnEnterCollections(casino, UILayerId::LocalPopupLayer5); });
    _actions.On(actions, "login_to_facebook", this, [](Self& self) {
        if (self._login) ForgetTask(self._login->Login());
    });
    _actions.On(actions, "logout_of_facebook", this, [](Self& self) {
        if (self._login) self._login->Logout();
    });
    _actions.On(actions, "logged_in_successfully", this, &Self::OnLoggedIn);
    _actions.On(actions, "claim_facebook_rewards", this,
                [](Self& self, bool restarts) { ForgetTask(self.ClaimLoginReward(restarts)); });

    // Triggered by the settings. These actions have no effect in the lobby.
    for (const char* action : {"battery_saver_toggled", "sign_in_with_apple", "sign_out_with_apple"})
        _actions.On(actions, action, this, [](Self&) {});

    const auto shown = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(shown,
                                {this, [](Self& self, const QuestUpdateProgressEvent&) { self.UpdateQuestPip(); }});
    _subscriber.SubscribeGlobal(shown, {this, [](Self& self, const RefreshQuestsEvent&) { self.UpdateQuestPip(); }});
    _subscriber.SubscribeGlobal(
        shown, {this, [](Self& self, const GlobalPowerupActivatedEvent&) { self.UpdateGlobalPowerupTimers(); }});
    _subscriber.SubscribeGlobal(
        shown, {this, [](Self& self, const GlobalPowerupDeactivatedEvent&) { self.UpdateGlobalPowerupTimers(); }});
    _subscriber.SubscribeGlobal(shown,
                                {this, [](Self& self, const FetchedCorvathLoyaltyPointsEvent&) { self.UpdateLP(); }});
    _subscriber.SubscribeGlobal(shown, {this, [](Self& self, const NewDayEvent&) { self.UpdateLP(); }});
    _subscriber.SubscribeGlobal(shown, {this, &Self::OnLootGranted});
    _subscriber.SubscribeGlobal(shown,
                                {this, [](Self& self, const UnreadMailEvent&) { self.UpdateUnreadMailCount(); }});
    _subscriber.SubscribeGlobal(shown, {this, [](Self& self, const MailReadEvent&) { self.UpdateUnreadMailCount(); }});
    if (const auto lp = _services.Player->Resources()->Find(Resources::LP))
        lp->OnChange().Add({this, [](Self& self, int32_t) { self.UpdateLP(); }}, _removalToken);
}

void MetaGameDataModel::OnRemove() {
    _actions.UnsubscribeAll();
    _roundEndActions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    _removalToken->Invoke();
    NamedModelCollection::OnRemove();
}

void MetaGameDataModel::ChangeState(MetaGameSubState newState) {
    _showTerritory->Set(newState == MetaGameSubState::Territory);
    _showQuests->Set(newState == MetaGameSubState::Quests);
    _showGuilds->Set(newState == MetaGameSubState::Guild);
}

void MetaGameDataModel::Update() { _isCollectReady->Set(_services.Player->TimeBonus()->ReadyToCollect()); }

void MetaGameDataModel::OnUpdatePips() {
    const auto context = New<MetaSimContext>(_services.Player);
    const auto lock = [&](BoolModel& model, const ProtoMiscellaneous::Condition& opens) {
        model.Set(!_misc->IsMet(opens, _services.Player));
    };
    const auto lockUntil = [&](BoolModel& model, const ProtoMiscellaneous::Requirement& opens) {
        model.Set(opens && !opens->CheckRequirements(context));
    };
    lock(*_isTasksLocked, _misc->TasksUnlockedExp);
    lock(*_isCollectionsLocked, _misc->CollectionsUnlockedExp);
    lock(*_isChipDripLocked, _misc->ChipDripUnlockedExp);
    lockUntil(*_isMinigamesLocked, _misc->MinigamesUnlockReqs);
    lockUntil(*_isClubLocked, _misc->ClubUnlockReqs);
    _pipMinigames->Set(_services.Player->Resources()->HasMetagameResources());
    UpdateQuestPip();
    _pipCollections->Set(_services.Player->StickerBook()->CollectionsReadyToClaim());
    _pipClub->Set(_news && _news->ClubHasNews());
    Update();
}

void MetaGameDataModel::UpdateQuestPip() {
    int32_t waiting = 0;
    for (const auto& slot : _services.Player->QuestManager()->GetActiveQuestSlots()) waiting += slot->ClaimableCount();
    _pipQuests->Set(std::min(waiting, 99));
}

void MetaGameDataModel::UpdateUnreadMailCount() {
    if (const auto unread = _news ? _news->UnreadMails() : std::nullopt) _newMailMessages->Set(*unread);
}

void MetaGameDataModel::UpdateGlobalPowerupTimers() {
    const DateTime now = _services.Player->Now().ToDateTime();
    const auto find = [&](int32_t id) { return _services.Resolver->GetOrDefaultByID<ProtoGlobalPowerup>(id); };
    const auto remainingOf = [&](int32_t id) {
        const auto powerup = find(id);
        return powerup ? _services.Player->GlobalPowerups()->RemainingPowerupTime(powerup).ToTimeSpan() : TimeSpan();
    };
    const auto show = [&](int32_t id, BoolModel& isActive, TimerModel& time) {
        const TimeSpan remaining = remainingOf(id);
        isActive.Set(remaining > TimeSpan());
        time.Set(now, now + remaining);
    };
    show(GlobalPowerups::DaubHints, *_daubHintsActive, *_daubHintsTime);
    show(GlobalPowerups::AutoDaub, *_autoDaubActive, *_autoDaubTime);

    // If an event ends before its booster, the booster's badge stays until the booster ends.
    if (remainingOf(GlobalPowerups::EventBoost) <= TimeSpan()) _eventBoostActive->Set(false);
    if (remainingOf(GlobalPowerups::PassPointBoost) <= TimeSpan()) _passPointBoostActive->Set(false);

    // Events may have their own icon for the booster. Otherwise, the booster's icon is shown.
    const auto iconOf = [](const Sim::Meta::ScheduledEvent& event, std::string Sim::Proto::ProtoEventHUDData::*own,
                           const ProtoGlobalPowerup& boost) {
        const auto hud = event.Proto() ? event.Proto()->HUDData.Proto() : nullptr;
        return hud && !((*hud).*own).empty() ? (*hud).*own : boost.Icon;
    };
    const EventScheduler& events = *_services.Player->EventScheduler();
    if (const auto event = events.GetActiveBoostedEvent()) {
        show(GlobalPowerups::EventBoost, *_eventBoostActive, *_eventBoostTime);
        if (const auto boost = find(GlobalPowerups::EventBoost)) {
            _eventBoostIcon->Set(iconOf(*event, &Sim::Proto::ProtoEventHUDData::BoostTimerIcon, *boost));
            _eventBoostTitle->Set(TextOf(boost->Name));
            _eventBoostDescription->Set(TextOf(boost->Description));
            _boostTitleName->Set(Translated(boost->BoostTitle));
        }
    }
    if (const auto event = events.GetActivePassPointBoostedEvent()) {
        show(GlobalPowerups::PassPointBoost, *_passPointBoostActive, *_passPointBoostTime);
        if (const auto boost = find(GlobalPowerups::PassPointBoost)) {
            _passPointBoostIcon->Set(iconOf(*event, &Sim::Proto::ProtoEventHUDData::PassPointBoostTimerIcon, *boost));
            _passPointBoostTitle->Set(TextOf(boost->Name));
            _passPointBoostDescription->Set(TextOf(boost->Description));
            _passPointBoostTitleName->Set(Translated(boost->BoostTitle));
        }
    }
}

// Older versions stored the state of the app review only on the device, so it is copied to the player's data. The state
// is then reset, because each session has to find its own moment to ask for a review.
void MetaGameDataModel::MigrateAppReviewState() {
    const auto preferences = _container.Lock()->Resolve<Engine::Preferences>();
    const int32_t state = preferences->GetInt("app_review_state", -1);
    if (_services.Player->Player()->AppReview.State != AppReviewState::NotEligibleToShow && state > 0) {
        const auto kept = New<SetAppReviewStateCmd>();
        kept->NewAppReviewState = static_cast<AppReviewState>(state);
        const int32_t dismisses = preferences->GetInt("app_review_dismisses", -1);
        const float closed = preferences->GetFloat("app_review_last_closed", -1);
        if (dismisses > 0 && closed > 0) {
            kept->CloseCount = dismisses;
            kept->NextShowTime = DateTime(std::llrint(closed), DateTimeKind::Utc);
        }
        _services.Commands->Dispatch(kept);
    }
    if (_services.Reviews) _services.Reviews->ResetAppReviewState();
}

// The extra seconds prevent a device whose clock is fast from requesting the next loyalty points too early.
void MetaGameDataModel::UpdateLP() {
    const WyCorvathPersistence& loyalty = *_services.Player->Loyalty();
    _totalLP->Set(_services.AmountOf(Resources::LP));
    _nextLPGain->Set(loyalty.NextLPGain());
    _lpCappedForDay->Set(loyalty.IsLPCappedForDay());
    const DateTime now = _services.Time->CoordinatedNow();
    _nextLPRewardProgress->Set(
        now, _lpCappedForDay->Value() ? now : now + _misc->LPRewardInterval + TimeSpan::FromSeconds(5));
}

void MetaGameDataModel::OnLootGranted(const LootGrantedEvent& granted) {
    std::optional<int32_t> points;
    for (const GeneratedLoot& loot : granted.Loot) {
        const auto resource = loot.ProtoAs<ProtoResource>();
        if (loot.Type != LootType::Resource || !resource) continue;
        if (!points && resource->ProtoID() == Resources::LP) points = loot.WholeAmount();
        if (const auto owned = _resources->TryGetValue(std::string(resource->ProtoName())))
            owned->Set(owned->Value() + loot.WholeAmount());
    }
    _currentSweepstakeEntries->Set(_services.AmountOf(Resources::SweepstakeEntries));
    if (points) OnGainLPCelebration(*points);
    UpdateLP();
}

void MetaGameDataProvider::Describe(DescriptionOf<MetaGameDataProvider>& type) {
    using Self = MetaGameDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, MetaGameData, EventHUDData)
}

void MetaGameDataProvider::Initialize(const Ref<IIntent>& intent) {
    MetaGameData = New<MetaGameDataModel>(_container.Lock(), intent.Cast<MetaGameIntent>()->ShowSubstate);
    Container& container = *_container.Lock();
    EventHUDData =
        New<EventHUDDataModel>(Services(), container.TryResolve<IDeepLinks>(), container.TryResolve<ZidorPassManager>(),
                               container.TryResolve<DynamicAssetDownloadManager>());
}

} // namespace Brackwen::Client
