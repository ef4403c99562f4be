#pragma once
// Symbols that stay where they are while the reels spin on.
//
//     "Sticky": {"Type": "StickySymbolStrategy", "Strategies": {"OverlayController": "Over"},
//                "MetaData": {"SymbolName": "WILD", "NumberOfReels": 5, "ActiveState": "Win", "IdleState": "Held"}}
//     "call Sticky Init", "call Sticky ShowBonusSymbol"         after each spin
//     "call Sticky ResetAnimators", "call Sticky CleanUp"
#include "slots/bonus/symbols/AOverlaySymbolBonusStrategy.h"

namespace ZodaDerira2::Strategies {

// Keeps symbols where the reply's overlays say.
class StickySymbolBonusStrategy : public AOverlaySymbolBonusStrategy {
public:
    static void Describe(DescriptionOf<StickySymbolBonusStrategy>& type);
    void Init() override { _stuck.clear(); }
    void ShowBonusSymbol() override;
    void CleanUp() override;
    void ResetAnimators();

protected:
    void Stick(int32_t reel, const std::vector<int32_t>& rows);
    void Hold(SlotSymbolStrategy& symbol); // gives it the states of this feature

private:
    std::vector<Handle<SlotSymbolStrategy>> _stuck;
};

// Keeps symbols where the reply's locks say, until CleanUp.
class StickySymbolStrategy final : public StickySymbolBonusStrategy {
public:
    static void Describe(DescriptionOf<StickySymbolStrategy>& type);
    void ShowBonusSymbol() override;
    void CleanUp() override;

private:
    std::string SymbolLocksModelName = "SymbolLocksModelStrategy"; // the model of the locks that CleanUp clears
};

} // namespace ZodaDerira2::Strategies
