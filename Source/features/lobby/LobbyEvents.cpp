// The part of MetaGameState that handles events of the player's simulation and of the application.
#include "core/logging/QzLogger.h"
#include "features/hud/PlayerLevels.h"
#include "features/lobby/MetaGameState.h"
#include "features/prebingo/PrebingoEvents.h"
#include "features/store/InAppPurchases.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureEvents.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/offers/GiftOfTheDay.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/PlayerCommands.h"
#include "game/rewards/DailyRewards.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/shared/BackendRequests.h"
#include "game/store/ShopCommands.h"
#include "game/tutorial/TutorialEvents.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "screens/ui/actions/ActionParams.h"
#include "session/Scoreboards.h"
#include "session/SessionEvents.h"

namespace Brackwen::Client {

void MetaGameState::ListenToEvents() {
    using Self = MetaGameState;
    const auto on = [&](const auto& handler) {
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, handler});
    };
    on(&Self::OnAppStateChanged);
    on(&Self::OnLevelUp);
    on(&Self::OnNewDay);
    on([](Self& self, const AdventurePointCompletedEvent&) { self.CheckEnableDailyRewards(); });
    on([](Self& self, const AdventurePointStarsUpdatedEvent&) { self.CheckEnableDailyRewards(); });
    on([](Self& self, const CheckEnableDailyRewardsEvent&) { self.CheckEnableDailyRewards(); });
    on([](Self& self, const PurchaseShopItemCompletedEvent&) {
        self.Commands().Dispatch(New<EvaluateSegmentationTreesCmd>());
    });
    on([](Self& self, const SessionEvents& events) {
        if (std::ranges::count(events.Events, "targeted_offers"))
            self.Commands().Dispatch(New<FetchTargetedOffersCmd>());
    });
    on([](Self& self, const RequestScoreboardUpdate& update) {
        self.Services()->Resolve<ScoreboardsClient>()->InvalidateCachedScoreboard(update.ScoreboardName);
    });
    // Reopens the casino's dialogs during card selection, because the end of the event may have closed the room. Does
    // nothing while the store is open.
    on([](Self& self, const ScheduledEventEndedEvent&) {
        const bool isInStore = self.UI().StackPanelManager->IsPanelActive("StoreDialog");
        if (self._visit->IsChoosingCards() && !self._visit->IsInRound() && !isInStore) self._visit->ReopenDialogs();
    });
    // If a casino's dialogs are open, they celebrate the new star themselves. Otherwise, the street celebrates it if it
    // is visible.
    on([](Self& self, const StickerBookClosedOnStarUpEvent& closed) {
        self._visit->ExpectPopups(false); // the last star has a popup of its own
        if (self._visit->IsChoosingRoomOrCards()) return;
        if (self._currentSubstate != MetaGameSubState::Territory || self._visit->IsLeavingStreet() ||
            self.UI().StackPanelManager->IsPanelActive("MinigameSelectDialog"))
            return self.OnRankUpDone();
        self.Actions().TryTriggerAction("drevask_strip_camera_move_to",
                                        CameraMoveParam{.Casino = closed.Casino, .Time = 0.25f});
        self.Actions().TryTriggerAction("drevask_strip_show_casino_rank_up", closed.Casino);
    });
}

void MetaGameState::OnAppStateChanged(const AppStateChangedEvent& event) {
    QzLogger::LogNormal(LOG_CHANNEL, "OnAppStateChanged: {0}", event.StateChange);
    if (event.StateChange == AppStateChange::Exiting) {
        const auto preferences = Services()->Resolve<Preferences>();
        preferences->SetInt(EnginePrefsDrivenConfig::cRoomSelectionSavedThisSession_PrefKey, 0);
        preferences->SetText(EnginePrefsDrivenConfig::cLastSavedSessionTime_PrefKey,
                             std::to_string(Services()->Resolve<IClock>()->UtcNow().Ticks()));
    } else if (event.StateChange == AppStateChange::GainedFocus && !_visit->IsInRoom()) {
        const auto purchases = Services()->TryResolve<IInAppPurchases>();
        if (!purchases || !purchases->IsPaying()) Actions().TryTriggerAction("app_state_focus");
    }
}

// Shows a notice for each new title, because a round can bring several levels. The HUD celebrates the level-up itself.
void MetaGameState::OnLevelUp(const PlayerLevelUpEvent& event) {
    const MetaServices services(*Services());
    const auto& player = *services.Player->Player();
    const auto toaster =
        services.Resolver->GetOrDefaultByID<ProtoToaster>(HardCodedProtoIDs::TitleAchievementCompleteToaster);
    for (int32_t level = event.PreviousLevel + 1; level <= player.Level(); ++level)
        for (const Sim::PotentialLoot& loot : LootOfLevel(services, level))
            if (toaster && loot.lootType == LootType::PlayerTitleOption)
                Services()->Resolve<ToasterManager>()->QueueToaster(
                    {.title = TextOf(toaster->TitleText()),
                     .message = TextOf(toaster->MessageText()->Format(loot.FriendlyName)),
                     .iconName = toaster->IconImage,
                     .backingName = toaster->BackingImage,
                     .key = services.Resolver->GetOrDefaultByID<ProtoIdentifiable>(loot.ProtoID),
                     .onClick = [actions = services.Actions] { actions->TryTriggerAction("show_settings"); }});
    Services()->Resolve<TemporaryDataStoreService>()->SetData(TemporaryDataStoreService::WAITING_FOR_CHECK_NEW_SEASON,
                                                              true);
    Actions().TryTriggerAction("player_level_up", player.Level());
    Commands().Dispatch(New<SeenPlayerLevelUpCmd>(player.Level(), player.LastSeenLevelUpEvent));
    CheckEnableDailyRewards();
}

// A session only knows the live events of its own week and the following week. Players who keep playing need a new
// session to get later events.
void MetaGameState::OnNewDay(const NewDayEvent& event) {
    ActivateGiftOfTheDay();
    const DateTime session = Sim()->LatestSessionDate;
    if (event.NewDay - session >= TimeSpan::FromDays(7))
        PublishGlobal(Sim::ClientEventDomains::Presentation(), SessionResetRequestEvent());
    else if (event.NewDay.Date() > session.Date()) // on the session's first day, "session_start" opens the popups
        _visit->ExpectPopups(_currentSubstate == MetaGameSubState::Territory);
}

void MetaGameState::ActivateGiftOfTheDay() {
    const auto gift = Sim::Meta::GiftOfTheDay(Sim());
    if (gift && !Sim()->TacticalOfferManager()->GetTacticalOffer(gift.Proto()))
        Commands().Dispatch(New<ActivateFreeOfferInStoreCmd>(gift));
}

void MetaGameState::CheckEnableDailyRewards() {
    const auto& rewards = Sim()->DailyRewards();
    if (!rewards->HasBeenEnabled() && rewards->CheckIsFeatureAvailable())
        Commands().Dispatch(New<EnableDailyRewardsCmd>());
}

} // namespace Brackwen::Client
