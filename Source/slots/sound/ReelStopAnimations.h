#pragma once
// Strategies that animate symbols when their reel stops with a special sound: see ReelStopSounds.h.
//
//     "Hopes": {"Type": "ReelStopSymbolAnimationAndSoundStrategy",
//               "MetaData": {"SymbolName": "BONUS", "AnimationName": "Land"}, "Strategies": {"SoundConfigurations": …}}
#include "slots/reels/AReelSpinSubStrategy.h"
#include "slots/sound/ReelStopSounds.h"

#include <set>

namespace ZodaDerira2::Strategies {

// Animates the first of SymbolNames a moment after the sound.
class ReelStopSoundWithAnimationStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundWithAnimationStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;

private:
    Routine AnimateSymbols(Handle<SlotReelStrategy> reel);
    void PlaySoundEffect(const std::string& name, float volume, float delay); // for scripts

    std::string AnimationName;
};

// Animates SymbolName once the reel has stopped.
class ReelStopSymbolAnimationAndSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSymbolAnimationAndSoundStrategy>& type);
    void Created() override {
        On(CoreEvents::REEL_STOPPED, &ReelStopSymbolAnimationAndSoundStrategy::Handle_REEL_STOPPED);
    }

private:
    void Handle_REEL_STOPPED(const Value& stopped);

    std::string AnimationName;
    bool DispatchArtEvents = false; // instead of the animation, sends SYMBOL_LANDED_TRIGGERED with reel and row
};

// Takes part in the spin of the reel. Animates SymbolName once per spin, as soon as the reel swings into place.
class ReelStopSoundSymbolLandingAnimationStrategy final : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundSymbolLandingAnimationStrategy>& type);
    void Init(ReelSpinStrategy&) override {}
    Routine StartSpin(ReelSpinStrategy& spin) override;
    Routine DoSpinEnding(ReelSpinStrategy& spin) override;

private:
    std::string SymbolName, AnimationName;
    std::string AnimatorObjectName; // a child of the symbol's object that has the animator; empty: the object itself
    std::set<const ReelSpinStrategy*> _landed;
};

} // namespace ZodaDerira2::Strategies
