#pragma once
// Strategies that return the places of the symbols revealed by the first PossibleWildFeature of a reply, in the order
// in which the symbols are shown.
//
//     "Rest": {"Type": "TweenAssetGetSplitReelAndSymbolIndices", "MetaData": {"AfterStartingSymbol": true}}
#include "slots/model/SymbolModels.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

struct ReelPlace {
    int32_t reel, symbol; // index of the reel in its reel set, and index of the symbol on its reel: row 0 has index 1
    bool operator==(const ReelPlace&) const = default;
};

// Base class of strategies that select some of the revealed places. AllPlaces() returns all of them, reel by reel.
class AReelAndSymbolIndicesGetter : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelAndSymbolIndicesGetter>& type);
    static std::vector<ReelPlace> AllPlaces(const NumberRows& rows);
    virtual std::vector<ReelPlace> GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                           const NumberRows& rows) = 0;
};

// Selects the places before or after the starting symbol. Without a starting symbol, selects no places.
class TweenAssetGetSplitReelAndSymbolIndices final : public AReelAndSymbolIndicesGetter {
public:
    static void Describe(DescriptionOf<TweenAssetGetSplitReelAndSymbolIndices>& type);
    std::vector<ReelPlace> GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                   const NumberRows& rows) override;

private:
    bool AfterStartingSymbol = false, IncludeStartingSymbol = false, OnlyStartingSymbol = false, ReverseIndices = false;
};

} // namespace ZodaDerira2::Strategies
