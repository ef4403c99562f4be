#include "slots/animation/RevealedPlaces.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AReelAndSymbolIndicesGetter, AViewStrategy, (), ())
QZ_STRATEGY(TweenAssetGetSplitReelAndSymbolIndices, AReelAndSymbolIndicesGetter,
            (AfterStartingSymbol, IncludeStartingSymbol, OnlyStartingSymbol, ReverseIndices), ())

std::vector<ReelPlace> AReelAndSymbolIndicesGetter::AllPlaces(const NumberRows& rows) {
    std::vector<ReelPlace> places;
    for (size_t reel = 0; reel < rows.size(); ++reel)
        for (const int32_t row : rows[reel]) places.push_back({static_cast<int32_t>(reel), row + 1});
    return places;
}

std::vector<ReelPlace>
TweenAssetGetSplitReelAndSymbolIndices::GetReelAndSymbolIndices(const SlotSymbolStrategy* startingSymbol,
                                                                const NumberRows& rows) {
    if (!startingSymbol) return {};
    const ReelPlace start{startingSymbol->ReelIndex, startingSymbol->RowIndex + 1};
    if (OnlyStartingSymbol) return {start};
    if (rows.empty()) return {};
    std::vector<ReelPlace> places;
    if (IncludeStartingSymbol) places.push_back(start);
    for (const ReelPlace place : AllPlaces(rows)) {
        const int32_t distance = place.reel != start.reel ? place.reel - start.reel : place.symbol - start.symbol;
        if (AfterStartingSymbol ? distance > 0 : distance < 0) places.push_back(place);
    }
    if (ReverseIndices) std::ranges::reverse(places);
    return places;
}

} // namespace ZodaDerira2::Strategies
