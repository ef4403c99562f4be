#pragma once
// The sub-strategies that act on the symbols and sounds of a reel when it turns and stops.
//
//     "Land0": {"Type": "AnimateSymbolsInReelSubStrategy",
//               "MetaData": {"SymbolsToAnimate": ["BONUS"], "AnimationName": "Land", "AudioName": "BonusLands"}},
//     "Reel0": {"Type": "SlotReelStrategy", "Strategies": {"SlotReelSubStrategies": "Land0", …}}
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/reels/ReelSetStrategy.h"
#include "slots/symbols/SymbolAnimations.h"

namespace ZodaDerira2::Strategies {

// Decides whether a symbol that has landed is animated.
class AAnimateSymbolsInReelConditionStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AAnimateSymbolsInReelConditionStrategy>& type);
    virtual bool Evaluate(const SlotSymbolStrategy& symbol) const = 0;
};
class SymbolAtPositionsConditionStrategy final : public AAnimateSymbolsInReelConditionStrategy {
public:
    static void Describe(DescriptionOf<SymbolAtPositionsConditionStrategy>& type);
    bool Evaluate(const SlotSymbolStrategy& symbol) const override;

private:
    std::vector<int32_t> RowPositions;
};
// Only allows the animation if the reels before this one have at least MinValidSymbolCount of the symbols. Otherwise,
// there can't be enough of them any more.
class SymbolLandingValidConditionStrategy final : public AAnimateSymbolsInReelConditionStrategy {
public:
    static void Describe(DescriptionOf<SymbolLandingValidConditionStrategy>& type);
    bool Evaluate(const SlotSymbolStrategy& symbol) const override;

private:
    Handle<Strategies::ReelSetStrategy> ReelSet;
    std::string SymbolName = "BONUS";
    int32_t MinValidSymbolCount = 0;
};

class AnimateSymbolsInReelSubStrategy : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<AnimateSymbolsInReelSubStrategy>& type);
    Routine OnReelStart() override { co_await NextFrame(); }
    Routine OnReelStop() override;

protected:
    bool EvaluateConditions(const SlotSymbolStrategy& symbol) const;

    Words SymbolsToAnimate;
    std::string AnimatorPath, AnimationName;
    bool UseChildAnimator = false; // uses the first animator on the symbol's object or below it
    std::string AudioName;
    float AudioVolume = 0.5f;
    bool PlayAudioOncePerReel = false;
    std::vector<Handle<AAnimateSymbolsInReelConditionStrategy>> AnimateOnLandingConditions;
};

// Plays sounds when the reel has stopped, and music until it starts again, if the reply has set the trigger
// TriggerName.
class AudioOnModelTriggerReelSubStrategy final : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<AudioOnModelTriggerReelSubStrategy>& type);
    Routine OnReelStart() override;
    Routine OnReelStop() override;

private:
    std::string TriggerName;
    Words SoundEffectList, MusicLoopList;
    bool DoRandomMusic = true; // else the first one
    size_t _music = 0;
    const std::string& Music() const { // a script may have set a shorter list
        return MusicLoopList[std::min(_music, MusicLoopList.size() - 1)];
    }
};

// Shows the multiplier of a revealed feature on symbols, such as "3X". MultiplierParentName is the label in their art.
class SymbolMultiplierReelSubStrategy final : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolMultiplierReelSubStrategy>& type);
    Routine OnReelStart() override;
    Routine OnReelStop() override;

private:
    std::vector<SceneObject*> FindLabels() const; // on the symbols in the window

    Words MultiplierSymbolNames;
    std::string MultiplierParentName;
};

// Hides the overlays of the turning symbols if the reply has locked their reel.
class ReelColumnLockSpinSubStrategy final : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<ReelColumnLockSpinSubStrategy>& type);
    Routine DoSpinMiddle(ReelSpinStrategy& spin) override;
};

// Only handles a cue point if the reply has locked the reel that its text names: "Reel0" to "Reel9", anywhere in the
// text.
class ReelColumnLockAnimationCondition final : public AAnimationCuePointCondition {
public:
    static void Describe(DescriptionOf<ReelColumnLockAnimationCondition>& type);
    bool ShouldHandleCuePoint(const std::string& cuePoint) override;
};

} // namespace ZodaDerira2::Strategies
