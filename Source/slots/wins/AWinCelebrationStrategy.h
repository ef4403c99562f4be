#pragma once
// The base class of win celebrations. A celebration consists of a text with the amount, sounds, and chips that burst
// and fly. Its effects depend on the level of the win. At the end, the player receives the chips, and the sequence that
// is waiting for the celebration continues.
//
//     "Celebrate": {"Type": "WinCelebrationStrategy", "MetaData": {"SmallWinSoundNames": ["Award1", "Award2"]}}
//     "wait Celebrate Play"                            the win is the value "TotalPayout"
//     "wait Celebrate PlayFromModel FreeSpinTotal"     the win is the value "FreeSpinTotal"
//
//     Celebrate:AddObjectToClearList(coins)            -- destroys `coins` at the end of the celebration
//
// If a celebration is cut short, the player still receives the full win. Wins without a level are paid immediately.
#include "runtime/numbers/Decimal.h"
#include "slots/strategies/AViewStrategy.h"
#include "slots/wins/WinChips.h"

namespace ZodaDerira2::Strategies {

// Settings for celebrating wins of one level. The comments name the keys for "HUGE". Other levels have similar keys.
struct CelebrationLevel {
    std::string winSound;             // ChipWinHugeSoundName
    Words sounds;                     // LargeWinSoundNames (not "Huge…"); one of them is played at random
    std::string textBundle, textPath; // HugeWinTextEffectBundleName, HugeWinTextEffectPathName
    Vec3 textScale{1, 1, 1};          // ChipWinHugeScaleToSize
    WinChips chips;                   // HugeWinExplosionEffectBundleName and …PathName, HugeChipExplosionDuration,
                                      // HugeWinDooberTrailBundleName and …PathName, HugeChipDooberDuration
};

class AWinCelebrationStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AWinCelebrationStrategy>& type);
    void Destroyed() override;

    void Init() {} // does nothing, but sequences may call it
    virtual Routine Play() { return PlayValue("TotalPayout"); }
    Routine PlayFromModel(Words words);

    // Adds an object that is destroyed with the effects of the celebration, or with its text.
    void AddObjectToClearList(SceneObject* object) { Add(object, _effects); }
    void AddObjectToEpicWinClearList(SceneObject* object) { Add(object, _texts); }
    void ClearObjectFromClearList(SceneObject* object); // removes the object from `_effects` and destroys it
    void ClearEffects() { Clear(_effects); }
    void ClearEpicWinEffects() { Clear(_texts); }

    void PlaySoundEffect(const std::string& name) const { PlaySound(name); }
    void PlaySoundEffectFadingMusic(const std::string& name) const;
    Routine WaitForTimerAndKillCelebration(); // ends the celebration after TimeToWaitForWinCelebration seconds

protected:
    // The options in which the kinds of celebrations differ.
    struct Options {
        bool announcesStart = true, announcesEnd = true; // sends START_WIN_CELEBRATION and END_WIN_CELEBRATION
        bool hasDoobers = true;                          // false: chips don't fly, but their sound is played
        bool hasOwnChips = false;                        // whether the chips come from the configured bundles
        bool pulses = true;                              // whether the amount of an "EPIC" win pulses
        float textDepth = -200;
        const char* amountName = nullptr; // name of the text's child that shows the amount; null: WinAmountTextName
    };

    // The paths of the text templates are `textPath` followed by "Small", "Medium", "Huge" or "Epic".
    AWinCelebrationStrategy(Options options, const std::string& textPath);

    virtual std::string LevelOf(const Decimal& ratio) const = 0; // `ratio` is win / bet; "" if the win has no level
    virtual CelebrationLevel FindLevel(const std::string& level) const;

    Routine PlayValue(std::string key);
    Routine Celebrate(int64_t won, std::string level, Options options);
    void HideText(Handle<SceneObject> text); // also destroys everything in `_texts`

    std::string LevelByThresholds(const Decimal& ratio, int64_t divisor) const;

    std::array<CelebrationLevel, 4> _levels; // SMALL, MEDIUM, HUGE, EPIC
    std::string BundleName = "_common/zodaderira2", WinAmountTextName;
    float TextEffectZOffset = -100, TextEffectScaleDuration = 0.3f;
    Vec3 ChipExplosionOffset;
    bool EnableMusicFading = true;
    float MinimumMusicVolume = 0.2f, MusicFadeDuration = 0.4f, MusicFadeInDuration = 1.5f, MusicFadeInStartTime = 0.15f;
    float TimeToWaitForWinCelebration = 0; // maximum seconds after the text has appeared; 0: until the chips are gone

    // Only used by scripts.
    std::string EpicWindowAppearSoundName;
    float ChipRollupDelay = 0.75f, UpdateChipDisplayDuration = 1;
    bool IsPlaying = false, OverrideLongWinCelebration = false;

private:
    using Objects = std::vector<Handle<SceneObject>>;

    Routine BuildText(const CelebrationLevel& level, int64_t won, const Options& options, Ref<SceneObject>& text);
    Routine ShowText(SceneObject& text, Vec3 scale);
    SceneObject* FindAmount(const SceneObject& text, const Options& options) const;
    static void Add(SceneObject* object, Objects& objects);
    void Clear(Objects& objects);
    void PlayLevelSound(const Words& names) const;
    WinChips ChipsFor(const CelebrationLevel& level, const Options& options) const;

    const Options _options;
    bool _isCutShort = false;
    Objects _effects, _texts;
};

} // namespace ZodaDerira2::Strategies
