#pragma once
// Controls a layer of symbols in front of the reels, for features with sticky, expanding or held symbols. Each overlay
// symbol is a SlotSymbolStrategy whose configuration specifies the reel and row that it covers.
//
//     "Over": {"Type": "OverlayControllerStrategy", "Strategies": {"ReelSet": "Reels", "OverlaySymbolStrategies": ["Over0", …]}},
//     "Over0": {"Type": "SlotSymbolStrategy", "MetaData": {"ReelIndex": 0, "RowIndex": 1}, …}
//     "call Over Init", "wait Over SetAllSymbolsTo WILD false"     "true": shows WILD everywhere; "false": clears all
//
//     Over:ActivateSymbols(2, "WILD", {0, 2}, true)             -- in scripts; nil instead of {0, 2} means all rows
//     if Over.SymbolEnabled[2][0] then … end
//
//     over->ActivateSymbol(2, 1, "WILD", true);                 // the symbol stays until it is cleared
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
    SlotSymbolStrategy* GetOverlaySlotSymbol(int32_t reel, int32_t row) const; // null if there is none
    bool IsShown(int32_t reel, int32_t row) const;
    Array<Array<bool>> SymbolEnabled() const;            // IsShown() for each row of each reel
    bool Covers(const SlotSymbolStrategy& symbol) const; // false for the overlay symbols themselves

    // Makes the overlay symbol at that reel and row show `symbolName`, or clears it if `enable` is false. Returns the
    // overlay symbol, or null if there is none.
    virtual SlotSymbolStrategy* ActivateSymbol(int32_t reel, int32_t row, const std::string& symbolName, bool enable);
    // Shows or clears several overlay symbols of a reel. Returns all overlay symbols of the reel, sorted by row. `rows`
    // selects the symbols to change by their index in the returned list. In this case, symbols that already show
    // something are only changed if `enable` is false. Without `rows`, all symbols are changed.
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
