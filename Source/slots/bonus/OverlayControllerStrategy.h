#pragma once
// Symbols that are over those of the reels, and show what sticks, grows or is held. Each is a SlotSymbolStrategy whose
// configuration says over which reel and row it is.
//
//     "Over": {"Type": "OverlayControllerStrategy", "Strategies": {"ReelSet": "Reels", "OverlaySymbolStrategies": ["Over0", …]}},
//     "Over0": {"Type": "SlotSymbolStrategy", "MetaData": {"ReelIndex": 0, "RowIndex": 1}, …}
//     "call Over Init", "wait Over SetAllSymbolsTo WILD false"              "true": all show it; "false": all are cleared
//
//     Over:ActivateSymbols(2, "WILD", {0, 2}, true)             -- in scripts; with nil on all rows of the reel
//     if Over.SymbolEnabled[2][0] then … end
//
//     over->ActivateSymbol(2, 1, "WILD", true);                 // it stays until it is cleared
//     over->ActivateSymbols(2, "WILD", {}, true);               // on all rows of the reel
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class OverlayControllerStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<OverlayControllerStrategy>& type);
    void Created() override {
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &OverlayControllerStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }

    void Init();
    SlotSymbolStrategy* GetOverlaySlotSymbol(int32_t reel, int32_t row) const; // null if none is there
    bool IsShown(int32_t reel, int32_t row) const;
    Array<Array<bool>> SymbolEnabled() const;            // IsShown for the rows of all reels
    bool Covers(const SlotSymbolStrategy& symbol) const; // false for the overlay symbols themselves

    // These return the symbols at that place, or over that reel.
    virtual SlotSymbolStrategy* ActivateSymbol(int32_t reel, int32_t row, const std::string& symbolName, bool enable);
    // If `rows` are given, symbols that already show something keep it.
    virtual std::vector<SlotSymbolStrategy*> ActivateSymbols(int32_t reel, const std::string& symbolName,
                                                             const std::optional<std::vector<int32_t>>& rows,
                                                             bool enable);

    std::vector<Handle<SlotSymbolStrategy>> OverlaySymbolStrategies;

protected:
    Handle<ReelSetStrategy> ReelSet;

private:
    void Handle_UNLOAD_VIEW_ASSETS();
    Routine SetAllSymbolsTo(Words words);
};

} // namespace ZodaDerira2::Strategies
