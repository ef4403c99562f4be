#pragma once
// Strategies that animate symbols when their reel stops with a special sound (see ReelStopSounds.h).
//
//     "Hopes": {"Type": "ReelStopSymbolAnimationAndSoundStrategy",
//               "MetaData": {"SymbolName": "BONUS", "AnimationName": "Land"}, "Strategies": {"SoundConfigurations": …}}
#include "slots/reels/AReelSpinSubStrategy.h"
#include "slots/sound/ReelStopSounds.h"

#include <set>

namespace ZodaDerira2::Strategies {

// Shortly after the sound starts, animates the symbols that have the first name in SymbolNames.
class ReelStopSoundWithAnimationStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundWithAnimationStrategy>& type);
    std::string FindReelStopSoundName(SlotReelStrategy& reel) override;

private:
    Routine AnimateSymbols(Handle<SlotReelStrategy> reel);
    void PlaySoundEffect(const std::string& name, float volume, float delay); // for scripts

    std::string AnimationName;
};

// Animates the symbols named SymbolName once the reel has stopped.
class ReelStopSymbolAnimationAndSoundStrategy final : public ReelStopSoundStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSymbolAnimationAndSoundStrategy>& type);
    void Created() override {
        On(CoreEvents::REEL_STOPPED, &ReelStopSymbolAnimationAndSoundStrategy::Handle_REEL_STOPPED);
    }

private:
    void Handle_REEL_STOPPED(const Value& stopped);

    std::string AnimationName;
    bool DispatchArtEvents = false; // sends SYMBOL_LANDED_TRIGGERED with reel and row instead of animating
};

// A part of the reel's spin strategy. Animates the symbols named SymbolName once per spin, as soon as the reel swings
// into place.
class ReelStopSoundSymbolLandingAnimationStrategy final : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<ReelStopSoundSymbolLandingAnimationStrategy>& type);
    void Init(ReelSpinStrategy&) override {}
    Routine StartSpin(ReelSpinStrategy& spin) override;
    Routine DoSpinEnding(ReelSpinStrategy& spin) override;

private:
    std::string SymbolName, AnimationName;
    std::string AnimatorObjectName; // the child of the symbol's object with the animator; if empty, the object itself
    std::set<const ReelSpinStrategy*> _animatedSpins;
};

} // namespace ZodaDerira2::Strategies
