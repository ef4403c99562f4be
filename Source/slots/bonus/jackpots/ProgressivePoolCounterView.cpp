#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"

#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2 {

QZ_COMPONENT(ProgressivePoolCounterView, Component, Text, progressivePoolId)
QZ_COMPONENT(PrefabProgressiveDisplay, ProgressivePoolCounterView)

void ProgressivePoolCounterView::SetPool(Ref<IProgressivePool> pool) {
    _pool = std::move(pool);
    progressivePoolId = _pool->ProgressivePoolId();
    OffsetMinTimeToUpdate(_pool->OffsetMinTimeToUpdate());
    Refresh();
}

void ProgressivePoolCounterView::Enable() {
    _isEnabled = true;
    _sinceUpdate = _interval;
    Refresh();
}

void ProgressivePoolCounterView::Disable(std::optional<Decimal> overrideAmount) {
    _isEnabled = false;
    _override = overrideAmount;
    Refresh();
}

void ProgressivePoolCounterView::Refresh() {
    Label* const label = Text ? Text.Get() : Owner().Get<Label>();
    if (!label) return;
    if (!_isEnabled) {
        label->_text = _override ? FormatNumber(*_override) : "";
        return;
    }
    if (!_pool) return;
    _sinceUpdate += GetWorld().RealFrameSeconds();
    if (_sinceUpdate < _interval) return;
    label->_text = FormatNumber(BetTier ? _pool->GetCurrentCreditsAmount(*BetTier) : _pool->GetCurrentCreditsAmount());
    _sinceUpdate = 0;
}

void PrefabProgressiveDisplay::Enabled() {
    for (const auto& pool : SlotGame::Of(*this).Service<NTierProgressiveController>().GetProgressivePools())
        if (pool->ProgressivePoolId() == progressivePoolId) return SetPool(pool);
    QzLogger::LogError("PROGRESSIVE", "Pool for ID [{0}] not found", progressivePoolId);
}

} // namespace ZodaDerira2
