#include "features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"

#include "core/injection/Container.h"
#include "features/prebingo/paytable/PowerupsPayTableDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/Adventure.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/powerups/PowerupReinforcement.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
namespace Ids = HardCodedProtoIDs;

// In milliseconds.
static constexpr int32_t COLLECT_INTERVAL = 120;
static constexpr int32_t TRANSITION_OUT_DURATION = 300;
static constexpr int32_t PLAY_BUTTON_INTRO_DELAY = 2500;
static constexpr int32_t cDelayWithoutBundle = 250;

void PrebingoPowerupRollsDataProvider::Describe(DescriptionOf<PrebingoPowerupRollsDataProvider>& type) {
    using Self = PrebingoPowerupRollsDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, StandardRerollCost, PremiumRerollCost, IsStandardFree, CurrentShownBundle,
                      NumBundles, SelectedBundle, CanScrollLeft, CanScrollRight, ShowScrollCTA, BundleScore, MeterFill,
                      BundleRatingText, BundleRatingImage, IsAwaitingBundle, SpinBtnActiveState, IsPremiumDraw,
                      IsDealingCards, IsGoingToGame, SlideOffScreen, ShowPlayButtonIntro, SlotsUnlocked,
                      ShowPaytableCTA, ShowPowerupDetails, CardIndex, ConnectivityModel, CheatPowerUpCount))
    type.Injects(&Self::_actionRegistry, &Self::_protoResolver, &Self::_metaSimProvider, &Self::_commandDispatcher,
                 &Self::_sequencer, &Self::_clock, &Self::_preferences, &Self::_audio, &Self::_panels)
        .InjectsIfThere(&Self::_telemetry, &Self::_connectivity);
}

void PrebingoPowerupRollsDataProvider::Initialize(const Ref<IIntent>& intent) {
    _intent = intent.As<PowerupRollIntent>();
    if (!_intent) return;
    _player = _metaSimProvider->Sim();
    _misc = _protoResolver->GetByID<ProtoMiscellaneous>(Ids::Misc);
    CardIndex->Set(_intent->CardValue);
    _costContext = New<PowerupRollCostContext>(_player);
    _costContext->NumRoundsPlayed = _intent->AdventurePoint->CompletionCount();
    ShowBundleCount();
    SlotsUnlocked->Set(_player->HasUnlockedAnySlots());
    ShowPaytableCTA->Set(_preferences->GetInt("has_seen_powerups_paytable") != 1);
    ConnectivityModel->Initialize(
        _clock, _misc->ConnectivityConfig ? _misc->ConnectivityConfig->PreZidorCheckConnectionConfig : nullptr,
        _connectivity);
    SetupCheats();
    ShowPlaces(true);
    if (const Ref<PowerupsBundle> shown = CurrentBundle()) {
        _intent->Bundle = shown; // stays selected even if a cancelled round returns its bundles
        ShowScore(false);
        MeterFill->Set(BundleScore->Value() / static_cast<float>(std::max(Settings().MaxRollScore, 1)));
    }
    ForgetTask(IntroducePlayButton());
}

void PrebingoPowerupRollsDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    if (!_intent) return;
    _actions.On(_actionRegistry, this,
                {{"roll_standard_powerups_bundle", &PrebingoPowerupRollsDataProvider::OnRollStandard},
                 {"roll_premium_powerups_bundle", &PrebingoPowerupRollsDataProvider::OnRollPremium},
                 {"powerup_bundle_chosen", &PrebingoPowerupRollsDataProvider::OnBundleChosen},
                 {"skip_powerup_roll", &PrebingoPowerupRollsDataProvider::OnSkipRoll},
                 {"return_to_powerup_roll", &PrebingoPowerupRollsDataProvider::OnReturnToRoll},
                 {"enter_matchmaking", &PrebingoPowerupRollsDataProvider::OnEnterMatchmaking},
                 {"show_left_bundle", &PrebingoPowerupRollsDataProvider::OnShowLeft},
                 {"show_right_bundle", &PrebingoPowerupRollsDataProvider::OnShowRight},
                 {"show_powerups_paytable", &PrebingoPowerupRollsDataProvider::OnShowPaytable},
                 {"DEBUG_roll_standard_powerups_bundle", &PrebingoPowerupRollsDataProvider::OnCheatRollStandard},
                 {"DEBUG_roll_premium_powerups_bundle", &PrebingoPowerupRollsDataProvider::OnCheatRollPremium},
                 {"DEBUG_add_power_up_card", &PrebingoPowerupRollsDataProvider::OnCheatAdd},
                 {"DEBUG_clear_power_up_card", &PrebingoPowerupRollsDataProvider::OnCheatClear}});
    _subscriber.SubscribeGlobal(Player()->EventDispatcher(),
                                {this, [](PrebingoPowerupRollsDataProvider& self,
                                          const DCC::Shared::DCCUpdateLocalEvent&) { self.OnContentChanged(); }});
    ConnectivityModel->Start();
    if (_intent->Roll && !_intent->Roll.HasEnded()) ForgetTask(ContinueRoll());
}

void PrebingoPowerupRollsDataProvider::OnRemove() {
    ConnectivityModel->Stop();
    _audio->PostEvent("Stop_ui_pregame_power_meter_climb"); // in case the player leaves while cards are being dealt
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void PrebingoPowerupRollsDataProvider::OnBackButtonPressed() {
    if (!IsGoingToGame->Value() && Player()->FTUEComplete()) Trigger("close_powerup_roll", std::string("cancel_close"));
}

PrebingoPowerupRollsDataProvider::Bundles PrebingoPowerupRollsDataProvider::GetBundles() const {
    const auto* room = _intent->AdventurePoint->ActiveZidorRooms.Find(_intent->ZidorRoom);
    return room ? (*room)->RoomPowerups->GetPowerupsBundles(_intent->NumCards,
                                                            _intent->ZidorRoom->GetPowerupsSplitByCard(_player))
                : Bundles();
}

// If the player has selected none of the bundles, this is the latest one, because the player may have paid for it. The
// round uses only one, and removes the others.
int32_t PrebingoPowerupRollsDataProvider::ShownBundle() const {
    const Bundles bundles = GetBundles();
    const auto selected = std::ranges::find(bundles, _intent->Bundle);
    const auto index = selected == bundles.end() ? std::ssize(bundles) - 1 : selected - bundles.begin();
    return std::max(static_cast<int32_t>(index), 0);
}

Ref<PowerupsBundle> PrebingoPowerupRollsDataProvider::CurrentBundle() const {
    const Bundles bundles = GetBundles();
    return bundles.empty() ? nullptr : bundles[static_cast<size_t>(ShownBundle())];
}

void PrebingoPowerupRollsDataProvider::OnBundleChosen() {
    if (IsAwaitingBundle->Value()) return;
    if (NumBundles->Value() < 1) {
        if (Player()->PowerupReinforcement()->ReadyToDisplay()) {
            _panels.Lock()->ActivatePanel("PowerupsReinforcementPopup", UILayerId::GlobalPopupLayer);
            return;
        }
        _commandDispatcher->Dispatch(New<IncrementSkippedPowerupRollsCmd>());
    }
    Trigger("enter_matchmaking");
}

// OnSkipRoll and OnReturnToRoll handle the player's answer to PowerupsReinforcementPopup, a reminder to roll powerups.
void PrebingoPowerupRollsDataProvider::OnSkipRoll() {
    _commandDispatcher->Dispatch(New<SeenPowerupReinforcementCmd>(true));
    if (_telemetry) _telemetry->EmitUIInteractionEvent("PowerupReinforcement", "PowerupRollSkipped");
    Trigger("enter_matchmaking");
}
void PrebingoPowerupRollsDataProvider::OnReturnToRoll() {
    _commandDispatcher->Dispatch(New<SeenPowerupReinforcementCmd>(false));
}

void PrebingoPowerupRollsDataProvider::OnEnterMatchmaking() {
    if (IsGoingToGame->Value()) return;
    _preferences->SetInt("zidor_game_failed_to_start_match", 1);
    _preferences->Save();
    SpinBtnActiveState->Set(false);
    IsGoingToGame->Set(true);
    ForgetTask(EnterRound());
}

Task<> PrebingoPowerupRollsDataProvider::EnterRound() {
    if (CurrentBundle()) {
        for (const auto& place : FilledPlaces()) {
            place->IsCollecting->Set(true);
            _audio->PostEvent("Play_ui_pregame_card_whoosh");
            co_await _sequencer->ScaledDelay(COLLECT_INTERVAL);
        }
        SlideOffScreen->Set(true);
        _audio->PostEvent("Play_ui_pregame_card_whoosh");
        co_await _sequencer->ScaledDelay(TRANSITION_OUT_DURATION);
    } else {
        co_await _sequencer->ScaledDelay(cDelayWithoutBundle);
    }
    if (!OwningService() || _isHiding) co_return; // the player has left the screen, for example to visit the store
    ReportBundle(true);
    Trigger("close_powerup_roll");
    Trigger("start_zidor_game", StartZidorGameParam{_intent->AdventurePoint, _intent->ZidorRoom, _intent->NumCards,
                                                    _intent->BetLevel, ShownBundle(), _intent->CostToPlay});
    if (const auto adventure = _intent->AdventurePoint->Adventure())
        _preferences->SetInt("building_pad_index", adventure->GetAdventurePointIndex(_intent->AdventurePoint));
}

// If the player has no bundle, the play button appears after a delay, so that the player notices the roll buttons
// first.
Task<> PrebingoPowerupRollsDataProvider::IntroducePlayButton() {
    if (NumBundles->Value() == 0) co_await _sequencer->ScaledDelay(PLAY_BUTTON_INTRO_DELAY);
    ShowPlayButtonIntro->Set(true);
}

// Does nothing if a round is about to start, because the dialog would cover the round.
void PrebingoPowerupRollsDataProvider::OnShowPaytable() {
    if (IsGoingToGame->Value()) return;
    _preferences->SetInt("has_seen_powerups_paytable", 1);
    ShowPaytableCTA->Set(false);
    const auto paytable = New<PayTableIntent>();
    paytable->ZidorRoom = _intent->ZidorRoom;
    _panels.Lock()->Open<PowerupsPayTableDataProvider>(paytable);
}

} // namespace Brackwen::Client
