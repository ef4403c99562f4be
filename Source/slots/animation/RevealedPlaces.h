#pragma once
// Where on the reels the reply's first PossibleWildFeature reveals something, in the order in which it is shown.
//
//     "Rest": {"Type": "TweenAssetGetSplitReelAndSymbolIndices", "MetaData": {"AfterStartingSymbol": true}}
#include "slots/model/SymbolModels.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

struct ReelPlace {
    int32_t reel, symbol; // places in the lists of the reel set and of the reel; row 0 is the symbol 1
    bool operator==(const ReelPlace&) const = default;
};

// All of them, from reel to reel.
class AReelAndSymbolIndicesGetter : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AReelAndSymbolIndicesGetter>& type);
    static std::vector<ReelPlace> All(const NumberRows& rows);
    virtual std::vector<ReelPlace> GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                           const NumberRows& rows) = 0;
};

// Those before the starting symbol, or after it; none without one.
class TweenAssetGetSplitReelAndSymbolIndices final : public AReelAndSymbolIndicesGetter {
public:
    static void Describe(DescriptionOf<TweenAssetGetSplitReelAndSymbolIndices>& type);
    std::vector<ReelPlace> GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                   const NumberRows& rows) override;

private:
    bool AfterStartingSymbol = false, IncludeStartingSymbol = false, OnlyStartingSymbol = false, ReverseIndices = false;
};

} // namespace ZodaDerira2::Strategies
