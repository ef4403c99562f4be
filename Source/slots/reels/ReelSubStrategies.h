#pragma once
// Sub-strategies that control the symbols and sounds of a reel when it starts and stops.
//
//     "Land0": {"Type": "AnimateSymbolsInReelSubStrategy",
//               "MetaData": {"SymbolsToAnimate": ["BONUS"], "AnimationName": "Land", "AudioName": "BonusLands"}},
//     "Reel0": {"Type": "SlotReelStrategy", "Strategies": {"SlotReelSubStrategies": "Land0", …}}
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/reels/ReelSetStrategy.h"
#include "slots/symbols/SymbolAnimations.h"

namespace ZodaDerira2::Strategies {

// Decides whether a landed symbol is animated.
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
// Allows the animation only if the previous reels have at least MinValidSymbolCount symbols named SymbolName.
// Otherwise, the player can no longer get enough of them.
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

// If the reply has activated the trigger TriggerName, plays sounds when the reel stops, and music until the reel starts
// again.
class AudioOnModelTriggerReelSubStrategy final : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<AudioOnModelTriggerReelSubStrategy>& type);
    Routine OnReelStart() override;
    Routine OnReelStop() override;

private:
    std::string TriggerName;
    Words SoundEffectList, MusicLoopList;
    bool DoRandomMusic = true; // if false, the first entry of MusicLoopList is played
    size_t _music = 0;
    const std::string& Music() const { // a script may have shortened the list
        return MusicLoopList[std::min(_music, MusicLoopList.size() - 1)];
    }
};

// Shows the multiplier of a revealed feature, such as "3X", on certain symbols. MultiplierParentName is the name of the
// label in the symbol's art.
class SymbolMultiplierReelSubStrategy final : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolMultiplierReelSubStrategy>& type);
    Routine OnReelStart() override;
    Routine OnReelStop() override;

private:
    std::vector<SceneObject*> FindLabels() const; // labels of the symbols in the window

    Words MultiplierSymbolNames;
    std::string MultiplierParentName;
};

// Hides the overlays of spinning symbols if the reply has locked their reel.
class ReelColumnLockSpinSubStrategy final : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<ReelColumnLockSpinSubStrategy>& type);
    Routine DoSpinMiddle(ReelSpinStrategy& spin) override;
};

// Allows a cue point only if the reply has locked the reel that the cue point's text names. The text must contain
// "Reel0" to "Reel9".
class ReelColumnLockAnimationCondition final : public AAnimationCuePointCondition {
public:
    static void Describe(DescriptionOf<ReelColumnLockAnimationCondition>& type);
    bool ShouldHandleCuePoint(const std::string& cuePoint) override;
};

} // namespace ZodaDerira2::Strategies
