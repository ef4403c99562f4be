#pragma once
// A number that counts up to its new value. Only whole numbers are shown.
//
//     {"type": "RollUpTextField"}                          // on an object with a label
//
//     field.SetRollUpTarget(1500, false);                  // counts for lerpTargetTime seconds; jumps to lower values
//     field.ForceJumpToValue(200);
//     const int32_t claim = field.AddClaim(70);            // a win that isn't shown yet
//     field.RedeemRollup(claim);                           // adds this claim to the shown amount; 0 adds all claims
//     field.OnRollUpTargetComplete.Add({this, &Meter::OnFull});
#include "core/weak/WeakEvent.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/numbers/Decimal.h"
#include "slots/Names.h"

namespace Qz::Engine {
class Label;
} // namespace Qz::Engine

namespace ZodaDerira2 {

class RollUpTextField final : public Component {
public:
    static void Describe(DescriptionOf<RollUpTextField>& type);
    void Update() override;

    void SetRollUpTarget(Decimal target, bool jumpToValueIfZero); // also clears all claims
    void UpdateRollUpTarget(Decimal target); // changes the target of the current count, but not its duration
    void CutOff() { ForceJumpToValue(_target); }
    void ForceJumpToValue(Decimal value);

    Decimal GetRollupTarget() const { return _target; }
    int64_t DisplayedValue() const noexcept { return _displayed; }
    void SetDisplayedValue(Decimal value) { Show(value); }
    Decimal CurrentValue() const { return _from; } // the value from which the current count started
    void SetCurrentValue(Decimal value) { _from = value; }
    std::string Text() const; // the label's text
    float GetLerpTargetTime() const { return lerpTargetTime; }
    void SetLerpTargetTime(float seconds) { lerpTargetTime = seconds; }
    void setIsPercentage(bool isShown) { isPercentage = isShown; } // takes effect when the next number is shown
    bool IsRollUpTargetComplete() const { return _from == _target; }
    float GetCompletionRatio() const { return _passed / lerpTargetTime; }

    int32_t AddClaim(Decimal amount);
    void AddClaim(int32_t id, Decimal amount) { _claims[id] = amount; } // adds a claim that already has an id
    void RedeemRollup(int32_t claimId);
    void ClearAllClaims() { _claims.Clear(); }

    Core::WeakEvent<> OnRollUpTargetComplete;

    float lerpTargetTime = 1.8f;
    bool ShowText = true, Paused = false, isPercentage = false;
    bool _isUnscaled = true; // counts in real time, even while the game is paused

private:
    void Show(Decimal value);
    void JumpDownTo(Decimal value);
    void StartCounting(Decimal from, Decimal target);

    Decimal _from, _target;
    int64_t _displayed = 0;
    float _passed = 0;
    int32_t _lastClaim = 0;
    Dictionary<int32_t, Decimal> _claims;
};

// Counts up on any label, in abbreviated form. Starts when the game's time reaches `start`. No program uses this
// function yet.
//
//     label.StartRoutine(RollUpTo(label, 0, 1500, 300));    // "1.5K" after five seconds
Routine RollUpTo(Label& text, double from, double to, double perSecond, TimeSpan start = {},
                 std::function<void()> done = {});

} // namespace ZodaDerira2
