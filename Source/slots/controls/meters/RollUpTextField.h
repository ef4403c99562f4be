#pragma once
// An amount that counts up to its new value. It shows whole numbers.
//
//     {"type": "RollUpTextField"}                          // on an object with a label
//
//     field.SetRollUpTarget(1500, false);                  // takes lerpTargetTime seconds; jumps if the value falls
//     field.ForceJumpToValue(200);
//     const int32_t claim = field.AddClaim(70);            // an amount that was won, but isn't shown yet
//     field.RedeemRollup(claim);                           // adds it to the shown amount; 0 stands for all claims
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

    void SetRollUpTarget(Decimal target, bool jumpToValueIfZero); // forgets all claims
    void UpdateRollUpTarget(Decimal target); // changes the target of the current count, but not its duration
    void CutOff() { ForceJumpToValue(_target); }
    void ForceJumpToValue(Decimal value);

    Decimal GetRollupTarget() const { return _target; }
    int64_t DisplayedValue() const noexcept { return _displayed; }
    void SetDisplayedValue(Decimal value) { Show(value); }
    Decimal CurrentValue() const { return _from; } // the value from which it counts
    void SetCurrentValue(Decimal value) { _from = value; }
    std::string Text() const; // the text of its label
    float GetLerpTargetTime() const { return lerpTargetTime; }
    void SetLerpTargetTime(float seconds) { lerpTargetTime = seconds; }
    void setIsPercentage(bool isShown) { isPercentage = isShown; } // from the next number on
    bool IsRollUpTargetComplete() const { return _from == _target; }
    float GetCompletionRatio() const { return _passed / lerpTargetTime; }

    int32_t AddClaim(Decimal amount);
    void AddClaim(int32_t id, Decimal amount) { _claims[id] = amount; } // one that has an id already
    void RedeemRollup(int32_t claimId);
    void ClearAllClaims() { _claims.Clear(); }

    Core::WeakEvent<> OnRollUpTargetComplete;

    float lerpTargetTime = 1.8f;
    bool ShowText = true, Paused = false, isPercentage = false;
    bool _isUnscaled = true; // keeps counting while the game's time stands still

private:
    void Show(Decimal value);
    void FallTo(Decimal value);
    void Begin(Decimal from, Decimal target);

    Decimal _from, _target;
    int64_t _displayed = 0;
    float _passed = 0;
    int32_t _lastClaim = 0;
    Dictionary<int32_t, Decimal> _claims;
};

// Counts up on any label, in short form. Begins once the game's time is `start`. No program uses this function yet.
//
//     label.StartRoutine(RollUpTo(label, 0, 1500, 300));    // "1.5K" after five seconds
Routine RollUpTo(Label& text, double from, double to, double perSecond, TimeSpan start = {},
                 std::function<void()> done = {});

} // namespace ZodaDerira2
