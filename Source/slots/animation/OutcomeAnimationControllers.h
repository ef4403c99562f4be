#pragma once
// Strategies that play animations at the symbols revealed by the first PossibleWildFeature of a reply.
//
//     "Cannon": {"Type": "OutcomeAnimationControllerStrategy", "Tags": {"AnimationObject": "Cannon"},
//                "Strategies": {"ReelSet": "Reels", "SwapSymbolStrategy": "Wilds", "AnimateSymbolSubStrategy": "Shine"},
//                "MetaData": {"CuePointTriggerNames": ["Reel3_WILD_Glow_CuePoint"]}}
//     "wait Cannon Init", "wait Cannon PlayAnimationAtOutcomeReelPosition Shoot _Fast"   plays Shoot2_Fast for row 1
//
// When the Cannon's clips send "Reel3_WILD_Glow_CuePoint", the revealed symbols on reel 3 appear. The first WILD on
// that reel then plays the state Glow.
//
//     "Rain": {"Type": "MultiOutcomeAnimationControllerStrategy", "Strategies": {"SwapSymbolStrategy": "Wilds"},
//              "Tags": {"AnimationObjectList": ["ReelWild0", "ReelWild1", "ReelWild2"]}}            one for each reel
//     "wait Rain PlayAnimationsAtOutcomeReels Fall"          shows the objects of reels with revealed symbols
//
// The objects' clips send "_CuePoint2" to make the symbol in row 2 appear, and "Fall_AnimationCompleted" at the end.
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/symbols/SwapSymbolStrategy.h"
#include "slots/symbols/SymbolAnimations.h"

namespace ZodaDerira2::Strategies {

class OutcomeAnimationControllerStrategy : public AnimationControllerStrategy {
public:
    static void Describe(DescriptionOf<OutcomeAnimationControllerStrategy>& type);

protected:
    void HandleCuePointStrategies(const std::string& text) override;

    Handle<Strategies::SwapSymbolStrategy> SwapSymbolStrategy;

private:
    Routine PlayAnimationAtOutcomeReelPosition(Words words);
    int32_t FirstRevealedRow() const; // counted from 1; -1 if nothing is revealed
    SlotSymbolStrategy* SlotSymbolDisplayed(std::string_view symbolName, int32_t reel) const;

    Handle<Strategies::AnimateSymbolSubStrategy> AnimateSymbolSubStrategy;
    Handle<ReelSetStrategy> ReelSet;
};

class MultiOutcomeAnimationControllerStrategy final : public OutcomeAnimationControllerStrategy {
public:
    static void Describe(DescriptionOf<MultiOutcomeAnimationControllerStrategy>& type);
    Routine Init() override { co_return; }
    void Destroyed() override { EndAllAnimations(); } // the next stage may use the same art

private:
    struct Playing {
        Handle<SceneObject> object;
        int32_t reel;
        ClipWatch clip;
    };
    Routine PlayAnimationsAtOutcomeReels(Words words);
    void HandleAnimatorStringEvent(Ref<Animator> animator, std::string text);
    void EndAnimation(const Playing& playing); // hides the object
    void EndAllAnimations();

    std::vector<Playing> _playing;
    std::string _playedState; // the state that the objects are playing
    const WeakAction<Ref<Animator>, std::string> _onText{
        this, &MultiOutcomeAnimationControllerStrategy::HandleAnimatorStringEvent};
};

} // namespace ZodaDerira2::Strategies
