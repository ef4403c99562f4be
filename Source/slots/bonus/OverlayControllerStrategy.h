#pragma once
// Symbols that lie over those of the reels: what sticks, grows or is held shows on them. Each is a SlotSymbolStrategy
// that says in its configuration over which reel and row it lies.
//
//     "Over": {"Type": "OverlayControllerStrategy", "Strategies": {"ReelSet": "Reels", "OverlaySymbolStrategies": ["Over0", …]}},
//     "Over0": {"Type": "SlotSymbolStrategy", "MetaData": {"ReelIndex": 0, "RowIndex": 1}, …}
//     "call Over Init", "wait Over SetAllSymbolsTo WILD false"              "true": all show it; "false": all are cleared
//
//     Over:ActivateSymbols(2, "WILD", {0, 2}, true)             -- in scripts; with nil on all rows of the reel
//     if Over.SymbolEnabled[2][0] then … end
//
//     over->ActivateSymbol(2, 1, "WILD", true);                 // and stays until somebody clears it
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
    SlotSymbolStrategy* GetOverlaySlotSymbol(int32_t reel, int32_t row) const; // null if none lies there
    bool IsShown(int32_t reel, int32_t row) const;
    Array<Array<bool>> SymbolEnabled() const;            // the same of all rows of all reels
    bool Covers(const SlotSymbolStrategy& symbol) const; // one of the reels'

    // Give the symbols that they are about.
    virtual SlotSymbolStrategy* ActivateSymbol(int32_t reel, int32_t row, const std::string& symbolName, bool enable);
    // With rows, symbols that show something already keep that.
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
