// The part of MetaGameDataModel that handles the lobby's bonuses and info dialogs.
#include "engine/device/Preferences.h"
#include "features/lobby/MetaGameDataProvider.h"
#include "features/rewards/RewardFlights.h"
#include "features/stickers/StickerBookDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/OneTimeRewards.h"
#include "game/rewards/PlayerStanding.h"
#include "game/rewards/TimeBonus.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/IGameRestart.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"
#include "screens/ui/panels/PanelServices.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using Engine::Preferences;

static constexpr float cCountSeconds = 1.35f; // duration of the HUD counter's animation

static GeneratedLoot ResourceLoot(int32_t id, int32_t amount, const MetaServices& services) {
    return {.Type = LootType::Resource,
            .Proto = services.Content<ProtoIdentifiable>(id),
            .Amount = FixedPointNumber(amount)};
}

Task<> MetaGameDataModel::OnClaimTimeBonus() {
    if (!co_await _services.Commands->CheckAndDispatchAsync(New<ClaimTimeBonusCmd>())) co_return;
    const TimeBonus& bonus = *_services.Player->TimeBonus();
    _isCollectReady->Set(false);
    _timeBonusWelcome->Set("");
    _timeBonusCountdown->Set(_services.Time->CoordinatedNow(), bonus.NextCollectionTime());

    const auto multipliers = Sim::Meta::MultipliersOf(*_services.Player);
    const FixedPointNumber multiplier =
        multipliers
            ? multipliers->GetMultiplier(_services.Player->Resources()->Chips()->Proto()->ProtoPath(), "hourly_bonus")
            : FixedPointNumber::One;
    const int32_t byStars =
        Sim::Meta::AtOrLast(bonus.Proto()->BonusChipsPerStarLevel, Sim::Meta::TotalStarLevel(*_services.Player));
    _bonusStarLevelChips->Set(FixedPointNumber::CeilToInt(byStars * multiplier));
    CelebrateChips(bonus.LootGranted.empty() ? 0 : bonus.LootGranted.front().WholeAmount());
    _services.Actions->TryTriggerAction("time_bonus_claimed");
}

Task<> MetaGameDataModel::OnAwardLowChipBonus() {
    static constexpr int32_t cBonus = 1000;
    if (co_await _services.Commands->CheckAndDispatchAsync(New<IncreaseChipsCmd>(cBonus))) CelebrateChips(cBonus);
}

void MetaGameDataModel::CelebrateChips(int32_t chips) {
    _chipsToAward->Set(chips);
    _currentChips->Set(_services.AmountOf(Resources::Chips));
    const Ref<LootVomitData> flight =
        LootVomitProvider::GenerateLootVomitData(ResourceLoot(Resources::Chips, 20, _services));
    flight->Type = LootVomitType::ChipsFountainMedium;
    flight->WhenArrived([actions = _services.Actions, type = flight->Type] {
        actions->TryTriggerAction("increment_HUD_chips", IncrementHUDParam{1.5f});
        actions->TryTriggerAction("HUD_chips_spin_grow", ActionParams{cCountSeconds, type});
    });
    _timeBonusLootVomit->Set(flight);
}

void MetaGameDataModel::OnGainLPCelebration(int32_t amount) {
    const Ref<Container> services = _container.Lock();
    if (!_isOnline->Value() || _services.Panels().IsPanelActive("LPStore") ||
        _services.Panels().IsPanelActive("LoyaltyAd") ||
        (services->Has<ITutorialState>() && services->Resolve<ITutorialState>()->IsBusy()))
        return;
    _services.Actions->TryTriggerAction("gain_lp_celebration");
    const Ref<LootVomitData> flight =
        LootVomitProvider::GenerateLootVomitData(ResourceLoot(Resources::LP, amount, _services));
    flight->OnFirstReachDestination.Add([actions = _services.Actions, amount] {
        actions->TryTriggerAction("increment_HUD_lp", ActionParams{cCountSeconds, amount});
    });
    _lpRewardLootVomit->Set(flight);
}

void MetaGameDataModel::RestartApp() { _container.Lock()->Resolve<IGameRestart>()->RestartApp(); }

// If the player has started a round before the social network responds, the login is completed after the round. If the
// account has changed, the login is completed immediately, because the round no longer counts.
void MetaGameDataModel::OnLoggedIn() {
    if (!_login || !_login->IsLoggedIn()) return;
    const bool isInRound = _container.Lock()->Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim() != nullptr;
    if (!isInRound || _login->HasChangedAccount()) return FinishLogin();
    _roundEndActions.On(_services.Actions, "leaving_zidor_room", this, [](MetaGameDataModel& self) {
        self._roundEndActions.UnsubscribeAll();
        self.FinishLogin();
    });
}

void MetaGameDataModel::FinishLogin() {
    if (!_services.Player->HasClaimedFacebookReward && !_login->HasChangedAccount())
        return DeferredClient::ForgetTask(ClaimLoginReward(true));
    _container.Lock()->Resolve<Preferences>()->SetInt(EnginePrefsDrivenConfig::cHasDismissedEarlyLogin_PrefKey, 1);
    RestartApp();
}

Task<> MetaGameDataModel::ClaimLoginReward(bool restartsAfterwards) {
    const std::vector<GeneratedLoot> loot = co_await DispatchForLoot(_services, New<ClaimFacebookLoginRewardCmd>());
    if (loot.empty() && restartsAfterwards)
        co_return RestartApp(); // otherwise, the game restarts when the rewards are closed
    ShowRewards(_services, loot, UILayerId::GlobalPopupLayer,
                [restartsAfterwards, self = RefTo(this)](BrackwenStackedPanel& panel) {
                    // If a round has started in the meantime, OnLoggedIn waits for its end.
                    if (restartsAfterwards) panel.CloseAction = [self] { self->OnLoggedIn(); };
                });
}

void MetaGameDataModel::OnShowStarBonusInfo() {
    _container.Lock()->Resolve<Preferences>()->SetInt("has_seen_star_bonus_info_dialog", 1);
    _services.Actions->TryTriggerAction("refresh_star_info_cta");
    _services.Panels().ActivatePanel("StarBonusInfoDialog", UILayerId::LocalPopupLayer5);
}

void MetaGameDataModel::OnTappedLockedFeature() {
    _services.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer,
                                                 _services.Text(Strings::LockedFeatureTitle),
                                                 _services.Text(Strings::LockedFeatureMessage), true);
}

// Opens the sticker book at `casino`, or else at the last viewed casino, or else at the player's current casino.
void MetaGameDataModel::OnEnterCollections(const Value& casino, UILayerId layer) {
    const auto book = New<StickerBookIntent>();
    Ref<AdventurePoint> shown = casino.Is<AdventurePoint>() ? casino.As<Ref<AdventurePoint>>() : _viewedCasino;
    if (!shown) shown = _services.Player->AdventureManager()->CurrentPoint();
    if (!shown) return;
    book->ShowAdventurePointCollection = shown;
    book->AdventurePoints = shown->Adventure()->AllPoints();
    _services.Panels().ActivatePanel("StickerBookDialog", layer, {{&TypeOf<StickerBookDataProvider>(), book}});
}

} // namespace Brackwen::Client
