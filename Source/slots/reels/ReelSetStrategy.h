#pragma once
// The reels of a machine. Controls when each reel starts and stops and on which symbols it lands, and sends the events
// of a spin.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"SlotReelStrategies": ["Reel0", "Reel1", "Reel2"]},
//               "MetaData": {"StopSpinDelays": 0.3}}
//     "wait Reels Init"                                                             // when the stage begins
//     "call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin"            // a spin
//     Reels:LockReel(1, true)                                                       -- in a script: reel 1 doesn't spin
//
// A reel's number is its index in SlotReelStrategies. While a reel spins, it shows the symbols of a strip from the
// stage's "ReelStrips". The events of a spin, in order:
//     BEGIN_SPIN; for each reel REEL_STARTED with its number
//     MID_SPIN; for each reel REEL_STOPPING, SYMBOL_LANDED with reel and row, and REEL_STOPPED; END_SPIN
// If the spin request fails, the reels stop on the previous outcome. REEL_STOPPING and REEL_STOPPED are sent both as
// art events and as core events, with the SlotReelStrategy.
#include "slots/model/SpinModels.h"
#include "slots/reels/ReelSetAddOns.h"
#include "slots/reels/SlotReelStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelSetStrategy : public IgnoringStrategy {
public:
    static void Describe(DescriptionOf<ReelSetStrategy>& type);
    void Created() override {
        On(CoreEvents::NETWORK_REQUEST_FAILED, &ReelSetStrategy::Handle_NETWORK_REQUEST_FAILED);
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &ReelSetStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }

    virtual Routine Init(); // shows the outcome of the last reply
    Routine StartSpin();
    Routine StopSpin();       // ends when all reels have stopped, or immediately if there is no outcome
    void ForceSlamStop();     // stops the reels without any further delay
    Routine DisplayOutcome(); // shows the last outcome without a spin
    void Reset();
    void LockReel(int32_t reelIndex, bool isLocked); // locked reels don't take part in spins

    void PositionForIntro();
    Routine PlayIntro();
    Routine PlayOutro();
    Routine Fade(Words words);                      // see SlotSymbolStrategy
    void ChangeActiveReelStrip(const Words& words); // name of the strip, and optionally the number of a single reel
    void DisplaySubSymbols(const Words& words);     // "true" includes symbols outside the window
    void StopAnticipationEffect();

    std::vector<Handle<SlotReelStrategy>> SlotReelStrategies;
    std::vector<Handle<SlotReelStrategy>> SubSymbolIgnoredSlotReelStrategies; // reels without sub-symbols
    std::vector<Handle<AReelStopSoundStrategy>> ReelStopSoundStrategies;
    std::vector<Handle<AReelSetAnticipationStrategy>> ReelSetAnticipationStrategies;
    std::vector<Handle<ASlotReelHighlightStrategy>> SlotReelHighlightStrategies;
    std::vector<Handle<AReelLandingStrategy>> ReelLandingStrategies;

    // Each delay is the pause in seconds after the reel at the same index of the order. If there are fewer delays than
    // reels, the first delay is used for the remaining reels.
    std::vector<int32_t> StartSpinReelOrder{0, 1, 2, 3, 4}, StopSpinReelOrder{0, 1, 2, 3, 4};
    std::vector<float> StartSpinDelays{0}, StopSpinDelays{0.25f};
    float MinimumStopSpinDelay = 1; // seconds from the start of the spin to the first stop
    bool AreReelsRandomlyStopping = false;
    float IntroStartDelay = 0.25f;
    std::vector<float> IntroStartReelsDelays{0.1f};
    std::vector<int32_t> IntroStartReelOrder{0, 1, 2, 3, 4};

    Words ReelStopSoundNames;
    bool RandomizeReelStopSounds = true; // if false, the sound at the reel's index is played
    float ReelIndexVolume = 0.5f, PlayReelStopSoundDelay = 0;
    bool PlayDefaultWithAlternateSounds = false;

    int32_t ReelsPerReelSet = 5;
    std::vector<int32_t> RemoveSymbolFromSpinResultPadding; // {old, new}: replaces a symbol outside the window
    bool IgnoreSpinModelOnInit = false;                     // Init() shows the first symbols of the strips
    std::string ActiveReel = "Reels";                       // name of the current strip
    std::string SpinMetaDataModelStrategyName = "SpinMetaDataModelStrategy",
                SpinModelStrategyName = "SpinModelStrategy";
    bool SlamStopped = false;

protected:
    virtual Routine StartReels();
    virtual Routine StopReels();
    virtual void ReelStoppedCompleteCallback(SlotReelStrategy& reel);

private:
    using Strip = std::vector<std::vector<int32_t>>; // the symbols of each reel
    Ref<SpinModelStrategy> SpinModel() const { return Game().Models.Get<SpinModelStrategy>(SpinModelStrategyName); }
    Strip FindStrip(const std::string& name, size_t reels) const; // throws if the strip is missing or has too few reels
    void AddTransformedSymbols() const;
    // The padding may come from a different column than the rows, because several reel sets may share their padding.
    ReelOutcome OutcomeOf(const SpinModelStrategy& spin, size_t column, size_t paddingColumn) const;
    void RemoveSymbolFromPadding() const;

    Routine RunInOrder(Routine action);
    void Handle_NETWORK_REQUEST_FAILED();
    void Handle_UNLOAD_VIEW_ASSETS() { Game().AreReelsTurning = false; } // the stage may end during a spin
    bool IsLocked(int32_t reel) const;
    TimeSpan Now() const { return GetWorld().GameTime.Elapsed(); }
    Routine WaitUntil(TimeSpan time); // ends early after a slam stop
    float GetNextStopDelayTime(int32_t orderIndex);
    void ShowAnticipationEffect(int32_t orderIndex);
    Routine PlayReelStopSound(Handle<SlotReelStrategy> reel);
    void PlaySound(const std::string& name) const;
    Routine PlayOneByOne(Routine (SlotReelStrategy::*play)());

    void ChangeSpinModelStrategy(const Words& words) { SpinModelStrategyName = Word(words, 0, SpinModelStrategyName); }
    void SetStopDelayTime(const Words& words) { MinimumStopSpinDelay = Word(words, 0, MinimumStopSpinDelay); }
    void SetReelStopSounds(const Words& names) { ReelStopSoundNames = names; }
    void ShuffleReels() {} // does nothing, but configurations may call it

    TimeSpan _spinStart;
    size_t _stoppedReels = 0;
    bool _awaitsStop = false;                            // the spin has been started, but not stopped yet
    std::vector<std::weak_ptr<char>> _unfinishedActions; // starts and stops that are still running
    std::vector<bool> _isLocked;
};

} // namespace ZodaDerira2::Strategies
