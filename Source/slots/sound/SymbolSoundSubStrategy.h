#pragma once
// Plays a sound when a symbol is highlighted, and another when the highlight ends.
//
//     "BonusSound": {"Type": "SymbolSoundSubStrategy",
//                    "MetaData": {"TargetSymbol": "BONUS", "AnimateSound1": "BonusGlow", "AnimateSound2": "BonusFade"}}
#include "slots/symbols/SlotSymbolStrategy.h"

#include <set>

namespace ZodaDerira2::Strategies {

class SymbolSoundSubStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolSoundSubStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override { SlotSymbol = &symbol; }
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;

private:
    bool IsTarget(SlotSymbolStrategy& symbol);
    bool IsInSoundList(const std::string& name) const; // logs a warning if the sound isn't listed

    std::string TargetSymbol, AnimateSound1, AnimateSound2; // the sounds play at the highlight's start and end
    Handle<SlotSymbolStrategy> SlotSymbol;                  // the symbol of the last call
    std::set<const SlotSymbolStrategy*> _highlighted;
};

} // namespace ZodaDerira2::Strategies
