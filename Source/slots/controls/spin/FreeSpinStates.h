#pragma once
// The spin button's state during free spins. The button counts them down, and can't be pressed.
//
//     "Free": {"Type": "SpinButtonFreeSpinState", "MetaData": {"StateName": "free", "ButtonColor": "162,53,255"}}
//     "call Button SetSpinButtonState free", "call Button DecrementAmount", …, "call Button Spin"       for each spin
//
// "FreeSpinsTotal" is the number of free spins, and "FreeSpinsRequiredWager" is their bet. After each free spin,
// CHANGE_STATE is sent with "OnOutcomeReceivedComplete". After the last one, it is sent with "OnFreeSpinComplete"
// instead, and the player's own bet is restored.
//
// A free spin isn't lost if its request fails. The player can restart it by pressing or holding the button, so the
// machine's state needs transitions for both: "Free": {"EnterSequence": […], "Transition": {"OnSpin": "Free",
// "OnAutoSpin": "Free", …}}.
#include "slots/controls/spin/SpinButtonState.h"

namespace ZodaDerira2::Strategies {

class SpinButtonFreeSpinState : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonFreeSpinState>& type);
    void Init(SpinButtonStrategy& owner) override;
    void Exit() override;
    void Execute() override;
    void SetAmount() override;
    void DecrementAmount() override;
    void Spin() override;

protected:
    virtual void ShowAmount();

private:
    void UseFreeSpinBet();
    void RestorePlayersBet();
    void UpdateRemaining(); // updates and shows the number of free spins left
    void Handle_NETWORK_REQUEST_FAILED();
    void Handle_SPIN_RESULT_RECEIVED() { _isSpinning = false; } // the free spin can no longer fail

    bool SpinTilWin = false; // the button shows SpinTilIWin instead of the number of free spins left
    int32_t _spent = 0;
    bool _isSpinning = false; // whether the latest free spin is still waiting for its result
};

class SpinButtonRespinState final : public SpinButtonFreeSpinState {
public:
    static void Describe(DescriptionOf<SpinButtonRespinState>& type);

private:
    void ShowAmount() override { Button().ShowRespins(Values().Get<int32_t>(RespinModelName)); }
    std::string RespinModelName = "FreeSpinsRemaining";
};

// Counts up the free spins that have just been won. A press shows the final number immediately, and skips the rest of
// the win.
//
//     "wait FreeSkip IncrementFreeSpinsUsingModelName Scatter Lines"      counts up the spins of Scatter; those of Lines follow later
class SpinButtonFreeSpinSkipState final : public SpinButtonSkipState {
public:
    static void Describe(DescriptionOf<SpinButtonFreeSpinSkipState>& type);
    void Exit() override { StopIncrement(); } // the button no longer shows the count
    void Execute() override;
    void HandleButtonPress() override;

private:
    Routine IncrementFreeSpinsUsingModelName(Words models);
    Routine IncrementFreeSpins() { return IncrementFreeSpinsUsingModelName({""}); }
    void StopIncrement() { StopRoutine(_counting); }
    void DisableSetAmountOnButtonPress(const Words&) {} // called by some machines; has no effect
    int32_t FreeSpinsWonIn(const std::string& model) const;
    Routine CountUp(int32_t from, int32_t to);
    void Show(int32_t spins);

    float StartIncrementDelay = 2, IncrementDelay = 0.12f;
    std::string IncrementSoundName = "FreeGameCountUp";
    float IncrementSoundVolume = 0.25f;

    RoutineId _counting;
    std::optional<int32_t> _target;
};

} // namespace ZodaDerira2::Strategies
