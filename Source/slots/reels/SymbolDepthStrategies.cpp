#include "slots/reels/SymbolDepthStrategies.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AdjustSlotSymbolDepthStrategy, AReelSpinSubStrategy, (TopSlotSymbolPosition, ZDelta), ())
QZ_STRATEGY(ZanbaraAdjustSlotSymbolDepthStrategy, AdjustSlotSymbolDepthStrategy,
            (SymbolName, SymbolNames, InitialDelay, InitialZOffset, FinalDelay, FinalZOffset), ())

void AdjustSlotSymbolDepthStrategy::Init(ReelSpinStrategy& spin) {
    for (const auto& symbol : spin.Reel->SlotSymbolStrategies)
        _depths.emplace_back(symbol->SlotSymbolObject, symbol->LocalPosition().z);
    if (!spin.Reel->SlotSymbolStrategies.empty())
        TopSlotSymbolPosition = spin.Reel->SlotSymbolStrategies.front()->LocalPosition();
    StackSymbols(spin, 0);
}

// Restores the original depths, because the next stage may reuse the art.
void AdjustSlotSymbolDepthStrategy::Destroyed() {
    for (const auto& [object, depth] : _depths)
        if (object) object->Place.depth = depth;
}

void AdjustSlotSymbolDepthStrategy::StackSymbols(const ReelSpinStrategy& spin, float windowOffset) {
    const SlotReelStrategy& reel = *spin.Reel;
    const auto& symbols = reel.SlotSymbolStrategies;
    const auto windowEnd = static_cast<int32_t>(symbols.size()) - reel.AfterOutcomeSymbolsCount;
    for (int32_t i = 0; i < std::ssize(symbols); ++i) {
        SlotSymbolStrategy& symbol = *symbols[static_cast<size_t>(i)];
        if (!ShouldStack(symbol)) continue;
        const bool isInWindow = i >= reel.BeforeOutcomeSymbolsCount && i < windowEnd;
        Vec3 position = symbol.LocalPosition();
        position.z = TopSlotSymbolPosition.z + ZDelta * static_cast<float>(i) + (isInWindow ? windowOffset : 0);
        symbol.SetLocalPosition(position);
    }
}

bool ZanbaraAdjustSlotSymbolDepthStrategy::ShouldStack(const SlotSymbolStrategy& symbol) const {
    const std::string& name = symbol.CurrentSymbolName;
    return (!SymbolName.empty() && name == SymbolName) || std::ranges::find(SymbolNames, name) != SymbolNames.end();
}

void ZanbaraAdjustSlotSymbolDepthStrategy::Init(ReelSpinStrategy& spin) {
    AdjustSlotSymbolDepthStrategy::Init(spin);
    StackSymbols(spin, FinalZOffset);
}

Routine ZanbaraAdjustSlotSymbolDepthStrategy::StartSpin(ReelSpinStrategy& spin) {
    StopRoutine(_bringingToFront[&spin]);
    return AdjustSlotSymbolDepthStrategy::StartSpin(spin);
}

Routine ZanbaraAdjustSlotSymbolDepthStrategy::DoEndingDelay(ReelSpinStrategy& spin) {
    StackSymbols(spin, 0);
    StopRoutine(_bringingToFront[&spin]);
    _bringingToFront[&spin] = StartRoutine(BringToFront(&spin));
    return Nothing();
}

Routine ZanbaraAdjustSlotSymbolDepthStrategy::BringToFront(Handle<ReelSpinStrategy> spin) {
    if (InitialDelay > 0) co_await TimeSpan::FromSeconds(InitialDelay);
    StackSymbols(*spin, InitialZOffset);
    if (FinalDelay > 0) co_await TimeSpan::FromSeconds(FinalDelay);
    StackSymbols(*spin, FinalZOffset);
}

} // namespace ZodaDerira2::Strategies
