#pragma once
// All reels of a machine: controls when each one starts and stops, and on which symbols, and sends the events.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"SlotReelStrategies": ["Reel0", "Reel1", "Reel2"]},
//               "MetaData": {"StopSpinDelays": 0.3}}
//     "wait Reels Init"                                                             // when the stage begins
//     "call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin"            // a spin
//     Reels:LockReel(1, true)                                                       -- in a script: reel 1 doesn't spin
//
// A reel's number is its index in the list. The symbols that pass by while it turns come from a strip of the stage's
// "ReelStrips". Events, in order:
//     BEGIN_SPIN, REEL_STARTED with each reel's number
//     MID_SPIN, for each reel REEL_STOPPING, SYMBOL_LANDED with reel and row, REEL_STOPPED; END_SPIN
// If the request for a reply fails, the reels return to where they were. REEL_STOPPING and REEL_STOPPED are sent both
// as art events and as core events, with the SlotReelStrategy.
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
    Routine StopSpin();       // ends when all reels rest on the reply's outcome, or immediately if there is none
    void ForceSlamStop();     // stops the reels without further delays
    Routine DisplayOutcome(); // without a spin
    void Reset();
    void LockReel(int32_t reelIndex, bool isLocked); // a locked reel neither starts nor stops

    void PositionForIntro();
    Routine PlayIntro();
    Routine PlayOutro();
    Routine Fade(Words words);                      // see SlotSymbolStrategy
    void ChangeActiveReelStrip(const Words& words); // the strip's name, and the reel's number unless it is for all
    void DisplaySubSymbols(const Words& words);     // "true": outside the window, too
    void StopAnticipationEffect();

    std::vector<Handle<SlotReelStrategy>> SlotReelStrategies;
    std::vector<Handle<SlotReelStrategy>> SubSymbolIgnoredSlotReelStrategies; // the host adds no sub-symbols to these
    std::vector<Handle<AReelStopSoundStrategy>> ReelStopSoundStrategies;
    std::vector<Handle<AReelSetAnticipationStrategy>> ReelSetAnticipationStrategies;
    std::vector<Handle<ASlotReelHighlightStrategy>> SlotReelHighlightStrategies;
    std::vector<Handle<AReelLandingStrategy>> ReelLandingStrategies;

    // The delay at an index is the pause, in seconds, after the reel at the same index of the order. If there are fewer
    // delays than reels, the first delay is used for the others.
    std::vector<int32_t> StartSpinReelOrder{0, 1, 2, 3, 4}, StopSpinReelOrder{0, 1, 2, 3, 4};
    std::vector<float> StartSpinDelays{0}, StopSpinDelays{0.25f};
    float MinimumStopSpinDelay = 1; // from the start of the spin to the first stop
    bool AreReelsRandomlyStopping = false;
    float IntroStartDelay = 0.25f;
    std::vector<float> IntroStartReelsDelays{0.1f};
    std::vector<int32_t> IntroStartReelOrder{0, 1, 2, 3, 4};

    Words ReelStopSoundNames;
    bool RandomizeReelStopSounds = true; // else each reel has its own
    float ReelIndexVolume = 0.5f, PlayReelStopSoundDelay = 0;
    bool PlayDefaultWithAlternateSounds = false;

    int32_t ReelsPerReelSet = 5;
    std::vector<int32_t> RemoveSymbolFromSpinResultPadding; // outside the window, the second symbol replaces the first
    bool IgnoreSpinModelOnInit = false;                     // Init shows the strips' first symbols, not the outcome
    std::string ActiveReel = "Reels";                       // the name of the strip
    std::string SpinMetaDataModelStrategyName = "SpinMetaDataModelStrategy",
                SpinModelStrategyName = "SpinModelStrategy";
    bool SlamStopped = false;

protected:
    virtual Routine StartReels();
    virtual Routine StopReels();
    virtual void ReelStoppedCompleteCallback(SlotReelStrategy& reel);

private:
    using Strip = std::vector<std::vector<int32_t>>; // for each reel
    Ref<SpinModelStrategy> SpinModel() const { return Game().Models.Get<SpinModelStrategy>(SpinModelStrategyName); }
    Strip FindStrip(const std::string& name, size_t reels) const; // throws if the strip is missing or has too few reels
    void AddTransformedSymbols() const;
    // `padding` is the column whose padding is used: machines with several reel sets may share it.
    ReelOutcome OutcomeOf(const SpinModelStrategy& spin, size_t column, size_t padding) const;
    void RemoveSymbolFromPadding() const;

    Routine InOrder(Routine turn);
    void Handle_NETWORK_REQUEST_FAILED();
    void Handle_UNLOAD_VIEW_ASSETS() { Game().AreReelsTurning = false; } // the stage may end during a spin
    bool IsLocked(int32_t reel) const;
    TimeSpan Now() const { return GetWorld().GameTime.Elapsed(); }
    Routine WaitUntil(TimeSpan time); // a slam stop ends it earlier
    float GetNextStopDelayTime(int32_t place);
    void ShowAnticipationEffect(int32_t place);
    Routine PlayReelStopSound(Handle<SlotReelStrategy> reel);
    void PlaySound(const std::string& name) const;
    Routine PlayOneByOne(Routine (SlotReelStrategy::*play)());

    void ChangeSpinModelStrategy(const Words& words) { SpinModelStrategyName = Word(words, 0, SpinModelStrategyName); }
    void SetStopDelayTime(const Words& words) { MinimumStopSpinDelay = Word(words, 0, MinimumStopSpinDelay); }
    void SetReelStopSounds(const Words& names) { ReelStopSoundNames = names; }
    void ShuffleReels() {} // configurations may call it; the reels stay as they are

    TimeSpan _spinStart;
    size_t _stopped = 0;
    bool _awaitsStop = false;                // the spin has been started, but not stopped yet
    std::vector<std::weak_ptr<char>> _turns; // the starts and stops that haven't ended
    std::vector<bool> _isLocked;
};

} // namespace ZodaDerira2::Strategies
