#pragma once
// The state of the spin button during free spins: it counts them down, and can't be pressed.
//
//     "Free": {"Type": "SpinButtonFreeSpinState", "MetaData": {"StateName": "free", "ButtonColor": "162,53,255"}}
//     "call Button SetSpinButtonState free", "call Button DecrementAmount", …, "call Button Spin"       for each spin
//
// "FreeSpinsTotal" is the number of free spins, and "FreeSpinsRequiredWager" their bet. The player's own bet is
// restored after the last one. CHANGE_STATE is sent with "OnFreeSpinComplete" after the last free spin, and with
// "OnOutcomeReceivedComplete" after the others.
//
// A free spin that gets no answer isn't lost. The player starts it again by pressing or holding the button, so the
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
    void Count(); // updates how many are left
    void Handle_NETWORK_REQUEST_FAILED();
    void Handle_SPIN_RESULT_RECEIVED() { _isSpinning = false; } // from now on, only other requests can fail

    bool SpinTilWin = false; // the button shows SpinTilIWin instead of how many are left
    int32_t _spent = 0;
    bool _isSpinning = false; // the free spin that was counted last has no outcome yet
};

class SpinButtonRespinState final : public SpinButtonFreeSpinState {
public:
    static void Describe(DescriptionOf<SpinButtonRespinState>& type);

private:
    void ShowAmount() override { Button().ShowRespins(Values().Get<int32_t>(RespinModelName)); }
    std::string RespinModelName = "FreeSpinsRemaining";
};

// Counts up how many free spins have just been won. A press shows them all immediately, and skips the rest of the win.
//
//     "wait FreeSkip IncrementFreeSpinsUsingModelName Scatter Lines"      counts up the spins of Scatter; those of Lines follow later
class SpinButtonFreeSpinSkipState final : public SpinButtonSkipState {
public:
    static void Describe(DescriptionOf<SpinButtonFreeSpinSkipState>& type);
    void Exit() override { StopIncrement(); } // the button shows something else now
    void Execute() override;
    void HandleButtonPress() override;

private:
    Routine IncrementFreeSpinsUsingModelName(Words models);
    Routine IncrementFreeSpins() { return IncrementFreeSpinsUsingModelName({""}); }
    void StopIncrement() { StopRoutine(_counting); }
    void DisableSetAmountOnButtonPress(const Words&) {} // some machines call it, but it does nothing
    int32_t AwardOf(const std::string& model) const;
    Routine CountUp(int32_t from, int32_t to);
    void Show(int32_t spins);

    float StartIncrementDelay = 2, IncrementDelay = 0.12f;
    std::string IncrementSoundName = "FreeGameCountUp";
    float IncrementSoundVolume = 0.25f;

    RoutineId _counting;
    std::optional<int32_t> _target;
};

} // namespace ZodaDerira2::Strategies
