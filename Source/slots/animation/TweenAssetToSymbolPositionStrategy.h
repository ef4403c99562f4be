#pragma once
// Flies one object to each symbol that the reply reveals, or each object of a group to a different symbol. The arrival
// can be a cue point that swaps and animates the symbol.
//
//     "Bee": {"Type": "TweenAssetToSymbolPositionStrategy", "Tags": {"TweenObject": "Bee"},
//             "MetaData": {"Duration": 0.4, "TweenType": "Bezier"},
//             "Strategies": {"ReelSet": "Reels", "SwapSymbolStrategy": "Wilds"}}
//     "wait Bee PlayToRevealOutcomePosition all true"                   one after the other, with cue points
//     "wait Bee TweenToSymbolPositionOnReel 2 HIVE"
//     "wait Bees TweenGroupFromSymbolPositionToRevealOutcomes 2 HIVE true"     starts at that HIVE. The children of a
//                                                                              TweenObjectsParent fly at the same time
//
// If the last word is "row", the object moves only vertically; if it is "column", only horizontally.
#include "slots/animation/RevealedPlaces.h"
#include "slots/animation/TweenAssetPositionStrategy.h"
#include "slots/symbols/SwapSymbolStrategy.h"
#include "slots/symbols/SymbolAnimations.h"

namespace ZodaDerira2::Strategies {

class TweenAssetToSymbolPositionStrategy final : public TweenAssetPositionStrategy {
public:
    static void Describe(DescriptionOf<TweenAssetToSymbolPositionStrategy>& type);
    Routine PlayToRevealOutcomePosition(Words words) override;
    Routine TweenToSymbolPositionOnReel(Words words);
    Routine TweenGroupFromSymbolPositionToRevealOutcomes(Words words);

    Handle<SceneObject> TweenObjectsParent;
    float WaitBeforeSwap = 0, WaitBeforeDeactivation = 0;

private:
    struct Flight {
        std::string mode;
        bool hasCuePoint = false;
    };
    using Symbols = std::vector<Handle<SlotSymbolStrategy>>;

    bool IsAnythingRevealed() const;
    Symbols RevealedSymbols(const SlotSymbolStrategy* startingSymbol) const;
    SlotSymbolStrategy* SlotReelSymbolAtPosition(int32_t reel, const std::string& symbolName) const;
    Vec3 TargetPosition(const SceneObject& object, const SceneObject& symbol, const std::string& mode) const;
    Routine TweenToSymbol(Handle<SceneObject> object, Handle<SlotSymbolStrategy> symbol, Flight flight);
    Routine PlayCuePoint(Handle<SlotSymbolStrategy> symbol);
    Routine FlyToEach(Symbols symbols, Flight flight);
    Routine FlyAsGroup(const SlotSymbolStrategy* start, Symbols symbols, Flight flight);
    Routine FlyInGroup(Handle<SceneObject> object, Handle<SlotSymbolStrategy> symbol, Flight flight,
                       std::shared_ptr<int> group);

    Handle<ReelSetStrategy> ReelSet;
    Handle<AReelAndSymbolIndicesGetter> ReelAndSymbolIndicesGetter; // null: flies to all revealed symbols
    Handle<Strategies::SwapSymbolStrategy> SwapSymbolStrategy;
    Handle<AnimateSymbolSubStrategy> AnimateSymbolStrategy; // null: no animation
    std::string CuePointSymbolAnimationName;
    std::string TweenType = "Linear";                   // or "Bezier" for an arc
    int32_t BezierHeightMin = 35, BezierHeightMax = 75; // height of the arc; the symbol's y is added to the maximum
    bool WaitForSwapSymbolStrategy = true;
};

} // namespace ZodaDerira2::Strategies
