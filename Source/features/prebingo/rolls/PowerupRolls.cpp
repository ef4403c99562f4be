// The part of PrebingoPowerupRollsDataProvider that rolls bundles and displays them with their strength.
#include "features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/RoundTelemetry.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/RoomContexts.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/panels/PanelServices.h"

#include <numeric>
#include <random>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

// In milliseconds, except for cPlacesWithSound.
static constexpr int32_t DEAL_INTERVAL = 100;
static constexpr int32_t FLIP_INTERVAL = 200;
static constexpr int32_t METER_FILL_DURATION = 300; // duration of the screen's animation
static constexpr int32_t cSwapInterval = 20;
static constexpr int32_t cPlacesWithSound = 6;

static FixedPointNumber Sum(const std::vector<FixedPointNumber>& scores) {
    return std::accumulate(scores.begin(), scores.end(), FixedPointNumber());
}

float PrebingoPowerupRollsDataProvider::MeterFillOf(FixedPointNumber score) const {
    return score.ToFloat() / static_cast<float>(std::max(Settings().MaxRollScore, 1));
}

std::vector<Ref<RolledPowerupModel>> PrebingoPowerupRollsDataProvider::FilledPlaces() const {
    std::vector<Ref<RolledPowerupModel>> filled;
    for (const Ref<ModelBase>& place : *SelectedBundle)
        if (const auto model = place.Cast<RolledPowerupModel>(); model->Proto && !model->IsLocked->Value())
            filled.push_back(model);
    return filled;
}

void PrebingoPowerupRollsDataProvider::ShowPlaces(bool showImmediate) {
    const Ref<PowerupsBundle> bundle = CurrentBundle();
    ArrayModel::Elements places;
    for (int32_t place = 0; place < Settings().MaxPowerups; ++place) {
        const bool isFilled = bundle && place < static_cast<int32_t>(bundle->Powerups.size());
        const bool isLocked = bundle ? !isFilled : place >= Settings().MinPowerups;
        places.push_back(
            New<RolledPowerupModel>(place, isFilled ? bundle->Powerups[static_cast<size_t>(place)].Proto() : nullptr,
                                    isLocked, bundle ? showImmediate || isLocked : isLocked, _actionRegistry));
    }
    SelectedBundle->Clear();
    SelectedBundle->AddRange(places);
}

// Also updates the prices, because the price of the next roll may depend on the number of bundles.
void PrebingoPowerupRollsDataProvider::ShowBundleCount() {
    const auto count = static_cast<int32_t>(GetBundles().size());
    NumBundles->Set(count);
    CurrentShownBundle->Set(ShownBundle() + 1);
    CanScrollLeft->Set(ShownBundle() > 0);
    CanScrollRight->Set(ShownBundle() < count - 1);
    _costContext->NumBundles = CountBundles(*_intent->AdventurePoint, _intent->ZidorRoom, _intent->NumCards);
    const RollSettings::Costs &standard = Settings().GetCosts(false, _intent->NumCards),
                              &premium = Settings().GetCosts(true, _intent->NumCards);
    IsStandardFree->Set(std::ranges::none_of(standard->GetCosts(_costContext), &SpendableAndAmount::Amount));
    if (StandardRerollCost) {
        StandardRerollCost->Set(standard, 1);
        PremiumRerollCost->Set(premium, 1);
    } else {
        StandardRerollCost = New<RollCost>(standard, _costContext, _protoResolver);
        PremiumRerollCost = New<RollCost>(premium, _costContext, _protoResolver);
    }
}

// Reloads the room after a content patch. If the price of the chosen cards has changed, closes the dialog so that the
// player can choose again.
void PrebingoPowerupRollsDataProvider::OnContentChanged() {
    const auto room = _protoResolver->GetOrDefaultByID<ProtoZidorRoom>(_intent->ZidorRoom->ProtoID());
    const auto bet = _protoResolver->GetOrDefaultByID<ProtoZidorBetLevel>(_intent->BetLevel->ProtoID());
    if (!room || !room->PowerupRollSettings || !bet) return;
    _intent->ZidorRoom = room;
    ShowBundleCount();
    const auto price = room->CostToPlay->GetCosts(New<ZidorCostContext>(_intent->NumCards, bet, _player));
    const bool isSamePrice =
        std::ranges::equal(price, _intent->CostToPlay, {}, &SpendableAndAmount::Amount, &SpendableAndAmount::Amount);
    if (!isSamePrice && !IsGoingToGame->Value()) Trigger("close_powerup_roll", std::string("cancel_close"));
}

void PrebingoPowerupRollsDataProvider::ShowScore(bool celebrates) {
    const Ref<PowerupsBundle> bundle = CurrentBundle();
    const FixedPointNumber score = bundle ? Sum(ScoresOf(_intent->ZidorRoom, bundle)) : FixedPointNumber();
    BundleScore->Set(score.ToFloat());
    Ref<PowerupScoreRating> rating;
    for (const auto& each : _misc->PowerupScoreRatings) {
        if (each->Score > score) break;
        rating = each;
    }
    BundleRatingText->Set(rating ? TextOf(rating->Label) : "");
    BundleRatingImage->Set(rating ? rating->Image : "");
    if (rating && celebrates) Trigger("powerup_strength_meter_celebration", rating);
}

Task<> PrebingoPowerupRollsDataProvider::FillMeter(float fill, bool celebrates, bool hasSound) {
    const int32_t run = ++_meterRun;
    if (!hasSound) _audio->PostEvent("Stop_ui_pregame_power_meter_climb"); // an earlier call may have started the sound
    MeterFill->Set(fill);
    co_await _sequencer->ScaledDelay(METER_FILL_DURATION);
    if (run != _meterRun) co_return;
    if (hasSound) _audio->PostEvent("Stop_ui_pregame_power_meter_climb");
    if (celebrates) ShowScore(true);
}

void PrebingoPowerupRollsDataProvider::Roll(bool isPremium) {
    if (!SpinBtnActiveState->Value()) return;
    IsPremiumDraw->Set(isPremium);
    const auto& costs = Settings().GetCosts(isPremium, _intent->NumCards);
    if (!costs->CanPay(_costContext)) {
        if (Player()->FTUEComplete()) Trigger("powerup_draw_not_enough_diamonds", costs->GetCosts(_costContext));
        return;
    }
    if (_telemetry)
        _telemetry->EmitUIInteractionEvent("RollPowerupsBundleSelectionPress",
                                           isPremium ? "Gold_PowerUpRoll" : "Silver_PowerupRoll");
    const auto roll = New<RollPowerupBundleCmd>();
    roll->IsPremium = isPremium;
    ForgetTask(SendRoll(roll));
}

// Reports the bundle's powerups to telemetry, once after the roll and once if they are taken into a round.
void PrebingoPowerupRollsDataProvider::ReportBundle(bool isTaken) {
    const Ref<PowerupsBundle> bundle = CurrentBundle();
    if (!bundle) return;
    if (!isTaken) _rolledHere.Add(ShownBundle());
    const auto scores = ScoresOf(_intent->ZidorRoom, bundle);
    for (size_t place = 0; place < bundle->Powerups.size(); ++place) {
        JsonObject record = Sim::PowerupFields(bundle->Powerups[place].Proto());
        record.Set("powerup_slot", place);
        record.Set("reroll_flag", _rolledHere.Contains(ShownBundle()));
        record.Set("used_powerup", isTaken);
        record.Set("spin_number", ShownBundle());
        record.Set("reel_number", NumBundles->Value());
        record.Set("is_premium", bundle->IsPremium);
        record.Set("score", scores[place].ToDouble());
        Sim::BrackwenTelemetry::Emit(Player()->TelemetryReceiver(), TelemetryType::ZidorGamePowerupSelection,
                                     std::move(record), Player()->Now());
    }
}

Task<> PrebingoPowerupRollsDataProvider::SendRoll(Ref<RollPowerupBundleCmd> roll) {
    Trigger("reset_powerup_celebration_animations");
    _audio->PostEvent("Play_ui_button_bet");
    roll->NumCards = _intent->NumCards;
    roll->ZidorRoomProtoRef = _intent->ZidorRoom;
    roll->AdventurePointRef = _intent->AdventurePoint;
    _intent->Roll = _commandDispatcher->CheckAndDispatchAsync(roll);
    if (!co_await WaitForNewBundle()) {
        (void)_intent->Roll.Result(); // throws if the command has failed
        co_return;
    }
    ReportBundle(false);
    co_await DealCards();
}

// Called if the dialog is opened while an earlier roll is still in progress, such as after a visit to the store.
Task<> PrebingoPowerupRollsDataProvider::ContinueRoll() {
    if (co_await WaitForNewBundle()) co_await DealCards();
}

// Waits for the roll, then switches to the new bundle. Returns false if the roll produced no bundle.
Task<bool> PrebingoPowerupRollsDataProvider::WaitForNewBundle() {
    const Task<bool> roll = _intent->Roll;
    SpinBtnActiveState->Set(false);
    IsAwaitingBundle->Set(true);
    co_await roll.End();
    IsAwaitingBundle->Set(false);
    Trigger("update_hud_resources_instant");
    // The command succeeds even if the roll produces nothing.
    const bool isRolled = roll.HasSucceeded() && roll.Result() && std::ssize(GetBundles()) > NumBundles->Value();
    SpinBtnActiveState->Set(!isRolled);
    if (!isRolled) co_return false;
    _intent->Bundle = GetBundles().back();
    ShowBundleCount();
    co_return true;
}

Task<> PrebingoPowerupRollsDataProvider::DealCards() {
    ShowPlaces(false);
    MeterFill->Set(0);
    IsDealingCards->Set(true);
    return _sequencer->SequencePresentation([this] { return ShowSpin(); });
}

// Commands wait until all cards have been dealt, so the animation must stop when the player leaves the screen.
Task<> PrebingoPowerupRollsDataProvider::ShowSpin() {
    if (!OwningService()) co_return;
    const auto playSound = [this](const char* event, int32_t place) {
        if (place <= cPlacesWithSound) _audio->PostEvent(event + std::to_string(place));
    };
    BundleScore->Set(0);
    BundleRatingText->Set("");
    BundleRatingImage->Set("");
    for (const auto& place : FilledPlaces()) {
        playSound("Play_ui_pregame_draw_0", place->FriendlyIndex->Value());
        place->IsSpinning->Set(true);
        co_await _sequencer->ScaledDelay(DEAL_INTERVAL);
        if (!OwningService()) co_return;
    }
    _audio->PostEvent("Play_ui_pregame_power_meter_climb");
    FixedPointNumber score;
    const auto places = FilledPlaces();
    const auto scores = ScoresOf(_intent->ZidorRoom, CurrentBundle());
    for (size_t i = 0; i < places.size() && i < scores.size(); ++i) {
        places[i]->IsSpinning->Set(false);
        places[i]->IsFlipping->Set(true);
        playSound("Play_ui_pregame_draw_flip_0", places[i]->FriendlyIndex->Value());
        co_await _sequencer->ScaledDelay(FLIP_INTERVAL);
        if (!OwningService()) co_return;
        score += scores[i];
        ForgetTask(FillMeter(MeterFillOf(score), i + 1 == places.size(), true));
    }
    ShowBundleCount();
    if (NumBundles->Value() > 1 && _preferences->GetInt("seenPowerupReelScrollCTA") == 0) {
        ShowScrollCTA->Set(true);
        _preferences->SetInt("seenPowerupReelScrollCTA", 1);
    }
    if (!IsGoingToGame->Value()) SpinBtnActiveState->Set(true);
    IsDealingCards->Set(false);
}

void PrebingoPowerupRollsDataProvider::Browse(int32_t step) {
    const Bundles bundles = GetBundles();
    const int32_t wanted = ShownBundle() + step;
    if (wanted < 0 || wanted >= std::ssize(bundles) || IsDealingCards->Value() || IsGoingToGame->Value()) return;
    _intent->Bundle = bundles[static_cast<size_t>(wanted)];
    ShowScrollCTA->Set(false);
    ShowBundleCount();
    ForgetTask(ShowSwap(step < 0));
}

Task<> PrebingoPowerupRollsDataProvider::ShowSwap(bool isLeft) {
    Trigger("reset_powerup_celebration_animations");
    const Ref<PowerupsBundle> bundle = CurrentBundle();
    ArrayModel::Elements places = SelectedBundle->Items();
    std::ranges::shuffle(places, std::minstd_rand(std::random_device()()));
    for (const Ref<ModelBase>& each : places) {
        const auto place = each.Cast<RolledPowerupModel>();
        const auto index = static_cast<size_t>(place->FriendlyIndex->Value() - 1);
        place->Swap(index < bundle->Powerups.size() ? bundle->Powerups[index].Proto() : nullptr);
        const auto& swapping = isLeft ? place->IsSwappingLeft : place->IsSwappingRight;
        swapping->Set(true);
        co_await _sequencer->ScaledDelay(cSwapInterval);
        swapping->Set(false);
        if (bundle != CurrentBundle()) co_return; // the player has browsed to another bundle
    }
    ShowScore(false);
    co_await FillMeter(BundleScore->Value() / static_cast<float>(std::max(Settings().MaxRollScore, 1)), false, false);
}

Ref<ProtoCheatPowerups> PrebingoPowerupRollsDataProvider::CheatPowerups() const {
    return _protoResolver->GetOrDefaultByID<ProtoCheatPowerups>(HardCodedProtoIDs::Powerups::CheatPremiumsPowerUpCards);
}

void PrebingoPowerupRollsDataProvider::SetupCheats() {
    const auto offered = CheatPowerups();
    std::vector<std::string> names;
    if (offered)
        for (const auto& powerup : offered->Powerups) names.push_back(TextOf(powerup->FriendlyName));
    if (names.empty()) return;
    PowerUpCardOptions = New<ChoiceModel>(names);
    AddModel("PowerUpCardOptions", PowerUpCardOptions);
}

void PrebingoPowerupRollsDataProvider::OnCheatAdd(const std::string&, const Value&) {
    const auto offered = CheatPowerups();
    if (!offered || !PowerUpCardOptions) return;
    _cheatPowerups.push_back(offered->Powerups[static_cast<size_t>(PowerUpCardOptions->Index())]);
    CheatPowerUpCount->Set(Format("Added {0}", _cheatPowerups.size()));
}

void PrebingoPowerupRollsDataProvider::OnCheatClear(const std::string&, const Value&) {
    _cheatPowerups.clear();
    CheatPowerUpCount->Set("Add");
}

void PrebingoPowerupRollsDataProvider::CheatRoll(bool isPremium) {
    if (_cheatPowerups.empty()) return;
    const auto roll = New<DEBUG_CheatRollPowerupBundleCmd>();
    roll->IsPremium = isPremium;
    roll->SelectedPowerups = _cheatPowerups;
    ForgetTask(SendRoll(roll));
}

} // namespace Brackwen::Client
