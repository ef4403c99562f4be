#pragma once
// The places where the reply's first PossibleWildFeature reveals something, in the order in which it is shown.
//
//     "Rest": {"Type": "TweenAssetGetSplitReelAndSymbolIndices", "MetaData": {"AfterStartingSymbol": true}}
#include "slots/model/SymbolModels.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

struct ReelPlace {
    int32_t reel, symbol; // indexes in the reel set and in the reel, where row 0 has index 1
    bool operator==(const ReelPlace&) const = default;
};

// Chooses some of the revealed places. All() returns every place, reel by reel.
class AReelAndSymbolIndicesGetter : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelAndSymbolIndicesGetter>& type);
    static std::vector<ReelPlace> All(const NumberRows& rows);
    virtual std::vector<ReelPlace> GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                           const NumberRows& rows) = 0;
};

// Chooses the places before the starting symbol, or those after it. Chooses none if there is no starting symbol.
class TweenAssetGetSplitReelAndSymbolIndices final : public AReelAndSymbolIndicesGetter {
public:
    static void Describe(DescriptionOf<TweenAssetGetSplitReelAndSymbolIndices>& type);
    std::vector<ReelPlace> GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                   const NumberRows& rows) override;

private:
    bool AfterStartingSymbol = false, IncludeStartingSymbol = false, OnlyStartingSymbol = false, ReverseIndices = false;
};

} // namespace ZodaDerira2::Strategies
