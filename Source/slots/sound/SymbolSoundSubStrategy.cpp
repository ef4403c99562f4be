#include "slots/sound/SymbolSoundSubStrategy.h"

#include "slots/stages/StageController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SymbolSoundSubStrategy, ASlotSymbolSubStrategy, (TargetSymbol, AnimateSound1, AnimateSound2, SlotSymbol),
            ())

bool SymbolSoundSubStrategy::IsTarget(SlotSymbolStrategy& symbol) {
    SlotSymbol = &symbol;
    return !TargetSymbol.empty() && symbol.CurrentSymbolName == TargetSymbol;
}

bool SymbolSoundSubStrategy::IsInSoundList(const std::string& name) const {
    const auto* metaData = Game().Service<StageController>().CurrentMetaData();
    if (metaData && metaData->SoundList.Find(name)) return true;
    QzLogger::LogWarning("Slots", "Sound: [{0}] Not Found in soundlist", name);
    return false;
}

Routine SymbolSoundSubStrategy::ShowHighlight(SlotSymbolStrategy& symbol) {
    if (IsTarget(symbol)) {
        _highlighted.insert(&symbol);
        if (!AnimateSound1.empty() && IsInSoundList(AnimateSound1)) PlaySound(AnimateSound1);
    }
    co_await NextFrame();
}

Routine SymbolSoundSubStrategy::HideHighlight(SlotSymbolStrategy& symbol) {
    // This function is also called for symbols that aren't highlighted.
    const bool isTarget = IsTarget(symbol), wasHighlighted = _highlighted.erase(&symbol) > 0;
    if (isTarget && wasHighlighted && !AnimateSound2.empty()) {
        if (IsInSoundList(AnimateSound1)) StopSound(AnimateSound1);
        if (IsInSoundList(AnimateSound2)) PlaySound(AnimateSound2);
    }
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
