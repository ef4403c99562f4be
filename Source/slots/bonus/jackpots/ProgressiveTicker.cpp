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
                    return PendingRoutine::Of(*self, self->UpdateToNewJackpotValue(value));
                },
                {"self", "jackpotValue"});
}

static constexpr float cMinTimeToUpdate = 0.1f;

void ProgressiveTicker::Initialize(int64_t jackpot, bool loop) {
    _final = jackpot;
    _displayed = ShareOf(jackpot, boundLowerPercentage);
    loopProgressiveValue = loop;
    _isCreeping = true;
    ++_updates;
    _next.reset();
}

void ProgressiveTicker::Disabled() {
    if (_next) Initialize(*_next, loopProgressiveValue);
}

void ProgressiveTicker::Update() {
    if (!_isCreeping) return;
    _sinceUpdate += GetWorld().RealFrameSeconds();
    if (_sinceUpdate < cMinTimeToUpdate) return;
    _displayed = NextValue();
    _sinceUpdate = 0;
    if (IsInSight()) Show();
}

// Outside the screen, the number keeps counting without being drawn. Once it is visible, the next step shows it.
bool ProgressiveTicker::IsInSight() const {
    const Screen* screen = Screen::Find(Owner());
    if (!screen) return true;
    Label* const label = FindLabel();
    const float half = label ? label->PreferredSize().x / 2 : 0, x = LocalToScreen(Owner()).x;
    return x >= -half && x <= screen->Size.x + half;
}

int64_t ProgressiveTicker::NextValue() const {
    if (!shouldTickUp) return _final;
    const int64_t lowest = ShareOf(_final, boundLowerPercentage);
    if (_final < _displayed) return loopProgressiveValue ? lowest : _final;
    const Decimal step = Decimal(_sinceUpdate) * Decimal(_final - _displayed) * counterChangeRate;
    const int64_t highest = std::max(lowest, ShareOf(_final, boundHigherPercentage));
    return std::clamp(_displayed + static_cast<int64_t>(step), lowest, highest);
}

void ProgressiveTicker::Show() {
    if (Label* const label = FindLabel()) label->_text = FormatNumberToCharacters(_displayed, -1);
}

Routine ProgressiveTicker::UpdateToNewJackpotValue(int64_t jackpotValue) {
    if (_final < jackpotValue) {
        const int64_t start = _displayed, target = ShareOf(jackpotValue, boundLowerPercentage);
        const int32_t own = ++_updates;
        _isCreeping = false;
        _next = jackpotValue;
        for (float passed = 0; passed < rollUpTimeOnUpdate; passed += GetWorld().FrameSeconds()) {
            _displayed = start + ShareOf(target - start, Decimal(passed / rollUpTimeOnUpdate));
            Show();
            co_await NextFrame();
            if (own != _updates) co_return;
        }
    }
    Initialize(jackpotValue, loopProgressiveValue);
    co_await NextFrame();
}

} // namespace ZodaDerira2
