#include "slots/symbols/SubObjectActivatorStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SubObjectActivatorStrategy, ASlotSymbolSubStrategy,
            (IdleObjectName, HighlightObjectName, HighlightDuration, CameraObject, SymbolName, HighlightSoundName,
             IgnoreHideHighlight),
            (SetIgnoreHideHighlight))

SceneObject* SubObjectActivatorStrategy::FindVisibleLook(const SlotSymbolStrategy& symbol) const {
    const std::string& name = symbol.CurrentSymbolName;
    const bool isForAll = !SymbolNames.empty() && SymbolNames.front() == AllSymbolsName;
    if (!isForAll && name != SymbolName && std::ranges::find(SymbolNames, name) == SymbolNames.end()) return nullptr;
    const auto* look = symbol.SymbolDictionary.Find(name);
    return look && *look && (*look)->IsActive() ? look->Get() : nullptr;
}

Routine SubObjectActivatorStrategy::ShowHighlight(SlotSymbolStrategy& symbol) {
    const SceneObject* look = FindVisibleLook(symbol);
    SceneObject* const lit = look ? look->Find(HighlightObjectName) : nullptr;
    SceneObject* const idle = look ? look->Find(IdleObjectName) : nullptr;
    if (lit && idle) {
        lit->SetActive(true);
        idle->SetActive(false);
        ShowCamera(true);
        if (!std::exchange(_isSoundPlaying, true)) PlaySound(HighlightSoundName);
    }
    co_await TimeSpan::FromSeconds(HighlightDuration);
}

Routine SubObjectActivatorStrategy::HideHighlight(SlotSymbolStrategy& symbol) {
    if (IgnoreHideHighlight) co_return;
    if (const SceneObject* look = FindVisibleLook(symbol)) {
        if (SceneObject* lit = look->Find(HighlightObjectName)) lit->SetActive(false);
        if (SceneObject* idle = look->Find(IdleObjectName)) idle->SetActive(true);
        ShowCamera(false);
    }
    if (std::exchange(_isSoundPlaying, false)) StopSound(HighlightSoundName);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
