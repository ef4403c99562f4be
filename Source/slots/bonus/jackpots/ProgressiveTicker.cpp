#include "slots/bonus/jackpots/ProgressiveTicker.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "slots/scene/NumberTexts.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

void ProgressiveTicker::Describe(DescriptionOf<ProgressiveTicker>& type) {
    using Self = ProgressiveTicker;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, shouldTickUp, progressiveCounterText, boundHigherPercentage, boundLowerPercentage,
            counterChangeRate, rollUpTimeOnUpdate, loopProgressiveValue)
    type.Method("Initialize", &Self::Initialize, {"jackpot", "loopProgressiveValue"});
    type.Method("UpdateToNewJackpotValue",
                [](const Ref<Self>& self, int64_t value) {
                    return PendingRoutine::OwnedBy(*self, self->UpdateToNewJackpotValue(value));
                },
                {"self", "jackpotValue"});
}

static constexpr float cMinTimeToUpdate = 0.1f;

void ProgressiveTicker::Initialize(int64_t jackpot, bool loop) {
    _jackpot = jackpot;
    _displayed = ShareOf(jackpot, boundLowerPercentage);
    loopProgressiveValue = loop;
    _isCreeping = true;
    ++_updates;
    _rollUpTarget.reset();
}

void ProgressiveTicker::Disabled() {
    if (_rollUpTarget) Initialize(*_rollUpTarget, loopProgressiveValue);
}

void ProgressiveTicker::Update() {
    if (!_isCreeping) return;
    _sinceUpdate += GetWorld().RealFrameSeconds();
    if (_sinceUpdate < cMinTimeToUpdate) return;
    _displayed = NextValue();
    _sinceUpdate = 0;
    if (IsOnScreen()) ShowNumber();
}

// While the object is off screen, the number keeps counting, but the label isn't updated until the object is visible
// again.
bool ProgressiveTicker::IsOnScreen() const {
    const Screen* screen = Screen::Find(Owner());
    if (!screen) return true;
    Label* const label = FindLabel();
    const float half = label ? label->PreferredSize().x / 2 : 0, x = LocalToScreen(Owner()).x;
    return x >= -half && x <= screen->Size.x + half;
}

int64_t ProgressiveTicker::NextValue() const {
    if (!shouldTickUp) return _jackpot;
    const int64_t lowest = ShareOf(_jackpot, boundLowerPercentage);
    if (_jackpot < _displayed) return loopProgressiveValue ? lowest : _jackpot;
    const Decimal step = Decimal(_sinceUpdate) * Decimal(_jackpot - _displayed) * counterChangeRate;
    const int64_t highest = std::max(lowest, ShareOf(_jackpot, boundHigherPercentage));
    return std::clamp(_displayed + static_cast<int64_t>(step), lowest, highest);
}

void ProgressiveTicker::ShowNumber() {
    if (Label* const label = FindLabel()) label->_text = FormatNumberToCharacters(_displayed, -1);
}

Routine ProgressiveTicker::UpdateToNewJackpotValue(int64_t jackpotValue) {
    if (_jackpot < jackpotValue) {
        const int64_t start = _displayed, target = ShareOf(jackpotValue, boundLowerPercentage);
        const int32_t ownUpdate = ++_updates;
        _isCreeping = false;
        _rollUpTarget = jackpotValue;
        for (float passed = 0; passed < rollUpTimeOnUpdate; passed += GetWorld().FrameSeconds()) {
            _displayed = start + ShareOf(target - start, Decimal(passed / rollUpTimeOnUpdate));
            ShowNumber();
            co_await NextFrame();
            if (ownUpdate != _updates) co_return;
        }
    }
    Initialize(jackpotValue, loopProgressiveValue);
    co_await NextFrame();
}

} // namespace ZodaDerira2
