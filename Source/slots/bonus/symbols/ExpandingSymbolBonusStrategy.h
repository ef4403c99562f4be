#pragma once
// Covers a whole reel with a symbol that shows the multiplier from the reply. The symbol stays until the multiplier has
// reached MaxExpansions.
//
//     "Horse": {"Type": "ExpandingSymbolBonusStrategy", "Strategies": {"OverlayController": "Over"},
//               "MetaData": {"SymbolName": "HORSE", "NumberOfReels": 5, "ChildrenName": ["x2", "x3", "x4"],
//                            "ActiveState": "Grow", "AnimateState": "Win", "IdleState": "Held"}}
//     "call Horse Init", "wait Horse ActivatePreAnimation Gallop 1.5", "call Horse ShowBonusSymbol"
//     "call Horse OnSpin"                                        uncovers reels that have reached MaxExpansions
//     "call Horse CheckAndClean"                                 uncovers reels that the reply no longer includes
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/bonus/symbols/AOverlaySymbolBonusStrategy.h"
#include "slots/model/BitMask.h"

namespace ZodaDerira2::Strategies {

class ExpandingSymbolBonusStrategy final : public AOverlaySymbolBonusStrategy {
public:
    static void Describe(DescriptionOf<ExpandingSymbolBonusStrategy>& type);
    void Created() override {
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &ExpandingSymbolBonusStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }
    void Init() override;
    void ShowBonusSymbol() override;
    void CleanUp() override;
    void OnSpin();
    void CheckAndClean();

private:
    void Handle_UNLOAD_VIEW_ASSETS();
    void ClearReel(int32_t reel) override;
    void Grow(SlotSymbolStrategy& symbol, const std::string& child);
    void DeactivateChildren();
    Routine ActivatePreAnimation(Words words); // name of the animation, seconds to wait for it
    Routine BeginPreAnimation(Handle<AnimationControllerStrategy> animation, Words words);
    AnimationControllerStrategy* PreAnimationOf(int32_t reel) const;

    Words ChildrenName;       // children of the symbol's look: one for each multiplier
    std::string AnimateState; // the symbol's state after it has grown
    std::vector<Handle<AnimationControllerStrategy>> PreAnimationObject; // one for each reel
    int32_t MaxExpansions = 3;                                           // the multiplier at which a reel is uncovered

    BitMask _coveredReels;
    std::vector<Handle<SceneObject>> _children;
};

} // namespace ZodaDerira2::Strategies
