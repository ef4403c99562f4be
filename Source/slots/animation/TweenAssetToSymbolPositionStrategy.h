#pragma once
// Lets an object fly to each symbol that the reply reveals, or a group of objects to one symbol each. An arrival can be
// a cue point, at which the symbol is swapped and animated.
//
//     "Bee": {"Type": "TweenAssetToSymbolPositionStrategy", "Tags": {"TweenObject": "Bee"},
//             "MetaData": {"Duration": 0.4, "TweenType": "Bezier"},
//             "Strategies": {"ReelSet": "Reels", "SwapSymbolStrategy": "Wilds"}}
//     "wait Bee PlayToRevealOutcomePosition all true"                   one after the other, with cue points
//     "wait Bee TweenToSymbolPositionOnReel 2 HIVE"
//     "wait Bees TweenGroupFromSymbolPositionToRevealOutcomes 2 HIVE true"     from that HIVE. The children of a
//                                                                              TweenObjectsParent fly at the same time
//
// With "row" as the last word, the object only moves up and down; with "column", only sideways.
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
    Vec3 PlaceAt(const SceneObject& object, const SceneObject& symbol, const std::string& mode) const;
    Routine TweenToSymbol(Handle<SceneObject> object, Handle<SlotSymbolStrategy> symbol, Flight flight);
    Routine PlayCuePoint(Handle<SlotSymbolStrategy> symbol);
    Routine FlyAlone(Symbols symbols, Flight flight);
    Routine FlyTogether(const SlotSymbolStrategy* start, Symbols symbols, Flight flight);
    Routine FlyInGroup(Handle<SceneObject> object, Handle<SlotSymbolStrategy> symbol, Flight flight,
                       std::shared_ptr<int> group);

    Handle<ReelSetStrategy> ReelSet;
    Handle<AReelAndSymbolIndicesGetter> ReelAndSymbolIndicesGetter; // null: all that are revealed
    Handle<Strategies::SwapSymbolStrategy> SwapSymbolStrategy;
    Handle<AnimateSymbolSubStrategy> AnimateSymbolStrategy; // null: no animation
    std::string CuePointSymbolAnimationName;
    std::string TweenType = "Linear";                   // or "Bezier": in an arc
    int32_t BezierHeightMin = 35, BezierHeightMax = 75; // height of the arc; the symbol's y is added to the maximum
    bool WaitForSwapSymbolStrategy = true;
};

} // namespace ZodaDerira2::Strategies
