#pragma once
// Celebrates paylines on which all reels have won with certain symbols, if the spin has paid enough. An effect with its
// own sound covers the screen, followed by an effect on each symbol of these paylines. The music fades out in the
// meantime.
//
//     "FiveOfAKind": {"Type": "NOfAKindStrategy", "Strategies": {"SlotReelStrategies": ["Reel0", …]},
//                     "MetaData": {"SymbolNames": ["WILD", "SEVEN"], "CelebrationSoundNames": ["Five1", "Five2"]}}
//     "call FiveOfAKind Reset", "wait FiveOfAKind Play"            after each spin; "OnSkip" ends the celebration
//
// The effect of a symbol is a child of the symbol's object. It is hidden outside of celebrations.
#include "slots/wins/AWinCyclerSubStrategy.h"

namespace ZodaDerira2::Strategies {

class NOfAKindStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<NOfAKindStrategy>& type);
    void Created() override {
        On(CoreEvents::CHANGE_STATE, &NOfAKindStrategy::Handle_CHANGE_STATE);
        On(CoreEvents::UNLOAD_VIEW_ASSETS, &NOfAKindStrategy::Handle_UNLOAD_VIEW_ASSETS);
    }
    void Destroyed() override { HideEffects(); }

    void Init() { _paylines = Paylines(Game()); }
    void Reset() { _isSkipped = false; }
    Routine Play();
    void CleanUp();
    void SetSymbolEffectDuration(const Words& words) { SymbolEffectDuration = Word(words, 0, SymbolEffectDuration); }

private:
    void Handle_CHANGE_STATE(const Value& state);
    void Handle_UNLOAD_VIEW_ASSETS();
    bool HasPaidEnough() const;
    std::vector<Handle<SlotSymbolStrategy>> FindSymbols() const; // the symbols of all lines that are celebrated
    bool IsCelebrated(const PaylineWin& win) const;
    Routine WaitUnlessSkipped(float seconds);
    void PlayAndRememberSound(const std::string& name);
    void FadeMusic(float volume) const;
    void HideEffects();

    SlotReels SlotReelStrategies;
    float CelebrationEffectDuration = 4.7f, SymbolEffectDuration = 2.34f;
    float MusicFadeDuration = 1, MinimumMusicVolume = 0;
    int32_t PaylineMaskTemplate = 31; // bits of the reels that must have won; the other reels must not have won
    float WinMultiplierThreshold = 5; // minimum payout of the spin, as a multiple of the bet
    Words SymbolNames;
    std::string CelebrationBundleName = "_tolvanex/_games/commonzanbara", CelebrationPathName = "FX/FiveOfAKindEffect";
    Words CelebrationSoundNames; // one of them is played at random
    std::string SymbolEffectName = "FiveOfAKind", SymbolSoundName;

    Paylines _paylines;
    Handle<SceneObject> _effect;
    std::vector<Handle<SceneObject>> _symbolEffects;
    std::string _lastSound;
    bool _isSkipped = false, _isMusicLow = false;
};

} // namespace ZodaDerira2::Strategies
