#pragma once
// Features whose symbols stay in place while the reels spin again.
//
//     "Sticky": {"Type": "StickySymbolStrategy", "Strategies": {"OverlayController": "Over"},
//                "MetaData": {"SymbolName": "WILD", "NumberOfReels": 5, "ActiveState": "Win", "IdleState": "Held"}}
//     "call Sticky Init", "call Sticky ShowBonusSymbol"         after each spin
//     "call Sticky ResetAnimators", "call Sticky CleanUp"
#include "slots/bonus/symbols/AOverlaySymbolBonusStrategy.h"

namespace ZodaDerira2::Strategies {

// Keeps symbols at the places specified by the reply's overlays.
class StickySymbolBonusStrategy : public AOverlaySymbolBonusStrategy {
public:
    static void Describe(DescriptionOf<StickySymbolBonusStrategy>& type);
    void Init() override { _stuck.clear(); }
    void ShowBonusSymbol() override;
    void CleanUp() override;
    void ResetAnimators();

protected:
    void StickSymbols(int32_t reel, const std::vector<int32_t>& rows);
    void AddStuckSymbol(SlotSymbolStrategy& symbol); // also sets the symbol's states to ActiveState and IdleState

private:
    std::vector<Handle<SlotSymbolStrategy>> _stuck;
};

// Keeps symbols at the places specified by the reply's locks, until CleanUp() is called.
class StickySymbolStrategy final : public StickySymbolBonusStrategy {
public:
    static void Describe(DescriptionOf<StickySymbolStrategy>& type);
    void ShowBonusSymbol() override;
    void CleanUp() override;

private:
    std::string SymbolLocksModelName = "SymbolLocksModelStrategy"; // the model whose locks CleanUp() clears
};

} // namespace ZodaDerira2::Strategies
