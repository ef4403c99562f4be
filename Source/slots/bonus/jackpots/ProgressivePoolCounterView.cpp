#include "slots/bonus/jackpots/ProgressivePoolCounterView.h"

#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/scene/NumberTexts.h"
#include "slots/scripts/ServiceFaces.h"

namespace ZodaDerira2 {

void ProgressivePoolCounterView::Describe(DescriptionOf<ProgressivePoolCounterView>& type) {
    using Self = ProgressivePoolCounterView;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Text, progressivePoolId)
    type.Property(
        "BetTier", [](const Ref<Self>& self) { return self->BetTier; },
        [](const Ref<Self>& self, std::optional<int32_t> tier) { self->BetTier = tier; });
    type.Method("SetPool", [](const Ref<Self>& self, const LuaPool& pool, bool) { self->SetPool(pool.pool); },
                {"self", "pool", "careAboutBeingOffscreen"})
        .Defaults({false});
    type.Method("OffsetMinTimeToUpdate", &Self::OffsetMinTimeToUpdate, {"seconds"});
    type.Method("Enable", &Self::Enable);
    type.Method("Disable", &Self::Disable, {"overrideAmount"}).Defaults({nullptr});
}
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
