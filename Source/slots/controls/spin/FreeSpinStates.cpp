#include "slots/controls/spin/FreeSpinStates.h"

#include "slots/controls/spin/SpinButtonStrategy.h"
#include "slots/game/StoredValues.h"
#include "slots/model/FreeSpinModels.h"
#include "slots/model/WagerController.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SpinButtonFreeSpinState, SpinButtonState, (SpinTilWin), ())
QZ_STRATEGY(SpinButtonRespinState, SpinButtonFreeSpinState, (RespinModelName), ())
QZ_STRATEGY(SpinButtonFreeSpinSkipState, SpinButtonSkipState,
            (StartIncrementDelay, IncrementDelay, IncrementSoundName, IncrementSoundVolume),
            (IncrementFreeSpinsUsingModelName, IncrementFreeSpins, StopIncrement, DisableSetAmountOnButtonPress),
            "FreeSpinTypeText", "FreeSpinSpinText")

static constexpr const char* cTotal = "FreeSpinsTotal";
static constexpr const char* cRemaining = "FreeSpinsRemaining";

void SpinButtonFreeSpinState::Init(SpinButtonStrategy& owner) {
    SpinButtonState::Init(owner);
    On(CoreEvents::SPIN_RESULT_RECEIVED, &SpinButtonFreeSpinState::Handle_SPIN_RESULT_RECEIVED);
    On(CoreEvents::NETWORK_REQUEST_FAILED, &SpinButtonFreeSpinState::Handle_NETWORK_REQUEST_FAILED);
}

// If the request for a free spin has failed, the player gets that spin back. If a later request fails after the last
// free spin, the machine's sequence has ended without calling Spin(), so this function calls it. By then, the button
// may be in another state, such as SKIP.
void SpinButtonFreeSpinState::Handle_NETWORK_REQUEST_FAILED() {
    if (std::exchange(_isSpinning, false)) {
        --_spent;
        Values().Set(cRemaining, Values().Get<int32_t>(cTotal) - _spent);
    } else if (_spent > 0 && _spent >= Values().Get<int32_t>(cTotal)) { // unless the last free spin won more
        ButtonStrategy().SetSpinButtonState({StateName});
        Spin();
    }
}

void SpinButtonFreeSpinState::Exit() {
    if (Values().Get<int32_t>(cRemaining) != 0 || Values().Get<int32_t>(cTotal) != 0) return;
    Values().Set(cRemaining, -1);
    DispatchEvent(ArtEvent::FREESPIN_LEAVE);
}

void SpinButtonFreeSpinState::Execute() {
    UseFreeSpinBet();
    ButtonStrategy().KeepScreenOn(true);
    PrepareLook();
    if (SpinTilWin)
        Button().Show(SpinButtonFace::SpinTilIWin);
    else if (ExplicitSetAmount)
        ShowAmount();
    else
        SetAmount();
}

// Saves the player's own bet, and switches to the bet of the free spins. Does nothing if an earlier free spin has
// already done so.
void SpinButtonFreeSpinState::UseFreeSpinBet() {
    Preferences& stored = *Game().Stored;
    if (GetLong(stored, SpinButtonStrategy::cCachedBet, -1) != -1) return;
    const int64_t playersBet = GetLong(stored, WagerController::cLastBet);
    SetLong(stored, SpinButtonStrategy::cCachedBet, playersBet);
    DispatchEvent(CoreEvents::CHANGE_WAGER_ATOMIC, Values().Get<int64_t>("FreeSpinsRequiredWager", playersBet));
}

void SpinButtonFreeSpinState::RestorePlayersBet() {
    const int64_t playersBet = GetLong(*Game().Stored, SpinButtonStrategy::cCachedBet);
    if (playersBet > 0) DispatchEvent(CoreEvents::CHANGE_WAGER_ATOMIC, playersBet);
    Game().Stored->Delete(SpinButtonStrategy::cCachedBet);
}

void SpinButtonFreeSpinState::UpdateRemaining() {
    Values().Set(cRemaining, Values().Get<int32_t>(cTotal) - _spent);
    ShowAmount();
}
void SpinButtonFreeSpinState::ShowAmount() { Button().ShowFreeSpins(Values().Get<int32_t>(cRemaining)); }

void SpinButtonFreeSpinState::SetAmount() {
    Button().SetButtonEnabledWithColor(false, ButtonColor);
    UpdateRemaining();
}
void SpinButtonFreeSpinState::DecrementAmount() {
    ++_spent;
    _isSpinning = true;
    UpdateRemaining();
}

void SpinButtonFreeSpinState::Spin() {
    _isSpinning = false;
    WritableModel& values = Values();
    static constexpr const char* cWon = "FreeSpinTotalWinAmount";
    values.Set(cWon, values.Get<int64_t>(cWon) + values.Get<int64_t>("TotalPayout"));
    if (values.Get<int32_t>(cRemaining) >= 1) return ChangeState("OnOutcomeReceivedComplete");
    _spent = 0;
    values.Set(cTotal, 0);
    RestorePlayersBet();
    ChangeState("OnFreeSpinComplete");
}

void SpinButtonFreeSpinSkipState::Execute() {
    SpinButtonSkipState::Execute();
    _target.reset();
}

int32_t SpinButtonFreeSpinSkipState::FreeSpinsWonIn(const std::string& model) const {
    const auto award = Model<FreeSpinStateModelStrategy>(model);
    return award ? award->ReturnedFreeSpins().value_or(0) : 0;
}

Routine SpinButtonFreeSpinSkipState::IncrementFreeSpinsUsingModelName(Words models) {
    if (!models.empty()) {
        int32_t to = Values().Get<int32_t>(cTotal) - Values().Get<int32_t>("FreeSpinsProcessed");
        for (size_t later = 1; later < models.size(); ++later) to -= FreeSpinsWonIn(models[later]);
        const int32_t won = FreeSpinsWonIn(models[0]);
        _target.reset();
        if (won > 0) {
            _target = to;
            StopIncrement();
            _counting = StartRoutine(CountUp(to - won, to));
        }
    }
    co_await NextFrame();
}

Routine SpinButtonFreeSpinSkipState::CountUp(int32_t from, int32_t to) {
    co_await TimeSpan::FromSeconds(StartIncrementDelay);
    for (int32_t spins = from; spins <= to; ++spins) {
        DispatchEvent(CoreEvents::SOUND_EVENT,
                      SoundEventData{.SoundName = IncrementSoundName, .Volume = IncrementSoundVolume});
        Show(std::max(spins, 1)); // 0 would show LastFreeSpin
        co_await TimeSpan::FromSeconds(IncrementDelay);
    }
    co_await TimeSpan::FromSeconds(0.5);
    Execute();
}

void SpinButtonFreeSpinSkipState::Show(int32_t spins) {
    static constexpr Color cGreen{108 / 255.0f, 198 / 255.0f, 2 / 255.0f, 1};
    Button().SetDefaultColor(cGreen);
    Button().SetButtonEnabledWithColor(true, cGreen);
    Button().ShowFreeSpins(spins);
}

void SpinButtonFreeSpinSkipState::HandleButtonPress() {
    StopIncrement();
    SpinButtonSkipState::HandleButtonPress();
    ButtonStrategy().SetAmount();
    const bool isInFreeSpins = dynamic_cast<SpinButtonFreeSpinState*>(ButtonStrategy().CurrentState());
    if (isInFreeSpins && _target) Show(*std::exchange(_target, std::nullopt));
}

} // namespace ZodaDerira2::Strategies
