#include "slots/reels/LandedSymbolStrategies.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(TallSymbolReorderStrategy, AReelLandingStrategy,
            (EffectPathName, BundleName, BottomBorderXOffset, BottomBorderYOffset, BottomBorders), ())
QZ_STRATEGY(OversizedSymbolStrategy, AReelLandingStrategy, (SymbolsMovedUp), ())
QZ_STRATEGY(ForceAdjustSlotSymbolDepthStrategy, AViewStrategy, (ReelSet, ZDelta, SymbolName), (Push))

void TallSymbolReorderStrategy::OnLand(SlotReelStrategy& reel) {
    int32_t piece = 0;
    SceneObject* lowest = nullptr;
    for (SlotSymbolStrategy* symbol : reel.VisibleSymbols())
        for (const std::string& name : SymbolNames) {
            if (symbol->CurrentSymbolName.find(name) == std::string::npos) continue;
            symbol->DisplaySymbol(name + "_" + std::to_string(piece++), symbol->ReelIndex, symbol->RowIndex, true);
            lowest = symbol->SlotSymbolObject.Get();
        }
    if (lowest && !BundleName.empty() && !EffectPathName.empty())
        _borderRoutines.push_back(StartRoutine(AddBorder(lowest)));
}

Routine TallSymbolReorderStrategy::AddBorder(Handle<SceneObject> symbol) {
    const Vec3 place{static_cast<float>(BottomBorderXOffset), static_cast<float>(BottomBorderYOffset), -1};
    Ref<SceneObject> border;
    co_await BuildSceneObject(*this, BundleName, EffectPathName, border, {.parent = symbol.Get(), .offset = place});
    if (!border) co_return;
    border->Name = "BottomBorder";
    BottomBorders.emplace_back(border.Get());
}

void TallSymbolReorderStrategy::Reset() {
    for (const RoutineId routine : std::exchange(_borderRoutines, {})) StopRoutine(routine);
    for (const auto& border : std::exchange(BottomBorders, {}))
        if (border) GetWorld().Destroy(*border);
}

static constexpr float cLift = -200, cLiftedDepth = -100;

void OversizedSymbolStrategy::OnLand(SlotReelStrategy& reel) {
    for (const SlotSymbolStrategy* symbol : reel.VisibleSymbols()) {
        float& depth = symbol->SlotSymbolObject->Place.depth;
        const bool isListed = std::ranges::find(SymbolNames, symbol->CurrentSymbolName) != SymbolNames.end();
        if (!isListed || depth <= cLiftedDepth) continue;
        depth += cLift;
        SymbolsMovedUp.push_back(symbol->SlotSymbolObject);
    }
}

void OversizedSymbolStrategy::Reset() {
    for (const auto& object : std::exchange(SymbolsMovedUp, {}))
        if (object) object->Place.depth -= cLift;
}

Routine ForceAdjustSlotSymbolDepthStrategy::Push() {
    if (ReelSet)
        for (const auto& reel : ReelSet->SlotReelStrategies)
            for (const SlotSymbolStrategy* symbol : reel->VisibleSymbols())
                if (symbol->CurrentSymbolName == SymbolName)
                    symbol->SlotSymbolObject->SetWorldPosition(symbol->WorldPosition() + Vec3{0, 0, ZDelta});
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
