#include "slots/controls/meters/RollUpTextField.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2 {

void RollUpTextField::Describe(DescriptionOf<RollUpTextField>& type) {
    using Self = RollUpTextField;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, lerpTargetTime, ShowText, Paused, isPercentage, _isUnscaled)
    type.Property("currentValue", &Self::CurrentValue, &Self::SetCurrentValue);
    type.Property("displayedValue", &Self::DisplayedValue, &Self::SetDisplayedValue);
    type.Property("Text", &Self::Text);
    QZ_EACH(QZ_COMPONENT_METHOD, GetLerpTargetTime, SetLerpTargetTime, setIsPercentage)
    type.Property("IsRollUpTargetComplete", &Self::IsRollUpTargetComplete);
    type.Method("SetRollUpTarget", &Self::SetRollUpTarget, {"target", "jumpToValueIfZero"});
    type.Method("UpdateRollUpTarget", &Self::UpdateRollUpTarget, {"target"});
    type.Method("CutOff", &Self::CutOff);
    type.Method("ForceJumpToValue", &Self::ForceJumpToValue, {"value"});
    type.Method("GetRollupTarget", &Self::GetRollupTarget);
    type.Method("GetCompletionRatio", &Self::GetCompletionRatio);
    type.Method("AddClaim", static_cast<int32_t (Self::*)(Decimal)>(&Self::AddClaim), {"amount"});
    type.Method("RedeemRollup", &Self::RedeemRollup, {"claimId"});
    type.Method("ClearAllClaims", &Self::ClearAllClaims);
}

static int64_t FloorOf(const Decimal& value) { return static_cast<int64_t>(Decimal::Floor(value)); }

void RollUpTextField::Update() {
    if (IsRollUpTargetComplete() || Paused) return;
    _passed += _isUnscaled ? GetWorld().RealFrameSeconds() : GetWorld().FrameSeconds();
    const float share = std::min(1.0f, (_passed + cTimeTolerance) / lerpTargetTime);
    Show(share < 1 ? std::min(_target, _from + (_target - _from) * Decimal(share)) : _target);
    if (_displayed < FloorOf(_target)) return;
    _from = _target;
    OnRollUpTargetComplete.Invoke();
}

void RollUpTextField::Show(Decimal value) {
    _displayed = FloorOf(value);
    auto* const label = Owner().Get<Label>();
    if (label) label->_text = ShowText ? FormatNumber(_displayed) + (isPercentage ? "%" : "") : "";
}

std::string RollUpTextField::Text() const {
    const auto* const label = Owner().Get<Label>();
    return label ? label->_text : "";
}

void RollUpTextField::StartCounting(Decimal from, Decimal target) {
    _from = from;
    _target = target;
    _passed = 0;
}

void RollUpTextField::ForceJumpToValue(Decimal value) {
    _from = _target = value;
    Show(value);
}

void RollUpTextField::JumpDownTo(Decimal value) {
    ForceJumpToValue(value);
    _passed = lerpTargetTime;
}

void RollUpTextField::SetRollUpTarget(Decimal target, bool jumpToValueIfZero) {
    ClearAllClaims();
    if (jumpToValueIfZero && _from.IsZero())
        ForceJumpToValue(target);
    else if (target < _target)
        JumpDownTo(target);
    else if (target != _target)
        StartCounting(_target, target);
}

void RollUpTextField::UpdateRollUpTarget(Decimal target) {
    if (target < _target) return JumpDownTo(target);
    _target = target;
}

int32_t RollUpTextField::AddClaim(Decimal amount) {
    AddClaim(++_lastClaim, amount);
    return _lastClaim;
}

void RollUpTextField::RedeemRollup(int32_t claimId) {
    Decimal amount;
    if (claimId < 1) {
        for (const auto& [id, claim] : _claims) amount += claim;
        ClearAllClaims();
    } else if (const Decimal* claim = _claims.Find(claimId)) {
        amount = *claim;
        _claims.Remove(claimId);
    } else {
        return QzLogger::LogWarning("Slots", "Claimed a invalid id: {0}", claimId);
    }
    StartCounting(_displayed, _target + amount);
}

Routine RollUpTo(Label& text, double from, double to, double perSecond, TimeSpan start, std::function<void()> done) {
    const Handle<Label> shown = &text;
    const World& world = text.GetWorld();
    const auto show = [&](double value) {
        if (shown) shown->_text = FormatNumberToCharacters(static_cast<int64_t>(value), 4);
    };
    if (const TimeSpan now = world.GameTime.Elapsed(); now < start) co_await (start - now);
    for (double value = from; shown && value < to && perSecond > 0; co_await NextFrame())
        show(value = std::min(to, value + perSecond * world.FrameSeconds()));
    show(to);
    if (done) done();
}

} // namespace ZodaDerira2
