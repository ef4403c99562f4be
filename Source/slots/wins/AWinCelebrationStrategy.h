#pragma once
// Celebrates what a spin has won: a text with the amount, sounds, chips that burst and fly. How much is shown depends
// on the win's level. In the last step, the player gets the chips. Then the sequence that waits for this continues.
//
//     "Celebrate": {"Type": "WinCelebrationStrategy", "MetaData": {"SmallWinSoundNames": ["Award1", "Award2"]}}
//     "wait Celebrate Play"                            the win is the value "TotalPayout"
//     "wait Celebrate PlayFromModel FreeSpinTotal"     the win is the value "FreeSpinTotal"
//
//     Celebrate:AddObjectToClearList(coins)            -- scripts let their own objects end with it
//
// If a celebration is cut short, the player still gets all of the win. If there is no level for a win, the player gets
// it without a celebration.
#include "runtime/numbers/Decimal.h"
#include "slots/strategies/AViewStrategy.h"
#include "slots/wins/WinChips.h"

namespace ZodaDerira2::Strategies {

// How wins of one level are celebrated. The comments name the keys for "HUGE"; the other levels have similar ones.
struct CelebrationLevel {
    std::string winSound;             // ChipWinHugeSoundName
    Words sounds;                     // LargeWinSoundNames (not "Huge…"): a random one is played, too
    std::string textBundle, textPath; // HugeWinTextEffectBundleName, HugeWinTextEffectPathName
    Vec3 textScale{1, 1, 1};          // ChipWinHugeScaleToSize
    WinChips chips; // HugeWinExplosionEffectBundleName and …PathName, HugeChipExplosionDuration; the same with
                    // HugeWinDooberTrail… and HugeChipDooberDuration
};

class AWinCelebrationStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AWinCelebrationStrategy>& type);
    void Destroyed() override;

    void Init() {} // sequences call it before all else; there is nothing to prepare
    virtual Routine Play() { return PlayValue("TotalPayout"); }
    Routine PlayFromModel(Words words);

    // Adds objects that are destroyed with the effects of a celebration, or with its text.
    void AddObjectToClearList(SceneObject* object) { Add(object, _effects); }
    void AddObjectToEpicWinClearList(SceneObject* object) { Add(object, _texts); }
    void ClearObjectFromClearList(SceneObject* object); // destroys an object of `_effects` immediately
    void ClearEffects() { Clear(_effects); }
    void ClearEpicWinEffects() { Clear(_texts); }

    void PlaySoundEffect(const std::string& name) const { PlaySound(name); }
    void PlaySoundEffectFadingMusic(const std::string& name) const;
    Routine WaitForTimerAndKillCelebration(); // ends the celebration after TimeToWaitForWinCelebration seconds

protected:
    // The differences between the kinds of celebrations.
    struct Form {
        bool announcesStart = true, announcesEnd = true; // START_WIN_CELEBRATION, END_WIN_CELEBRATION with the level
        bool hasDoobers = true;                          // otherwise, only their sound is played
        bool hasOwnChips = false;                        // whether the chips come from the configured bundles
        bool pulses = true;                              // whether the amount of an "EPIC" win pulses
        float textDepth = -200;
        const char* amountName = nullptr; // the text's child for the amount; null: WinAmountTextName, if there is one
    };

    // The templates of the texts are at `textPath`, followed by "Small", "Medium", "Huge" and "Epic".
    AWinCelebrationStrategy(Form form, const std::string& textPath);

    virtual std::string LevelOf(const Decimal& ratio) const = 0; // `ratio` is win / bet; returns "" if it has no level
    virtual CelebrationLevel Look(const std::string& level) const;

    Routine PlayValue(std::string key);
    Routine Celebrate(int64_t won, std::string level, Form form);
    void HideText(Handle<SceneObject> text); // with everything in `_texts`

    std::string LevelByThresholds(const Decimal& ratio, int64_t divisor) const;

    std::array<CelebrationLevel, 4> _levels; // SMALL, MEDIUM, HUGE, EPIC
    std::string BundleName = "_common/zodaderira2", WinAmountTextName;
    float TextEffectZOffset = -100, TextEffectScaleDuration = 0.3f;
    Vec3 ChipExplosionOffset;
    bool EnableMusicFading = true;
    float MinimumMusicVolume = 0.2f, MusicFadeDuration = 0.4f, MusicFadeInDuration = 1.5f, MusicFadeInStartTime = 0.15f;
    float TimeToWaitForWinCelebration = 0; // after the text has come; 0: until the chips are done

    // Only scripts use these.
    std::string EpicWindowAppearSoundName;
    float ChipRollupDelay = 0.75f, UpdateChipDisplayDuration = 1;
    bool IsPlaying = false, OverrideLongWinCelebration = false;

private:
    using Objects = std::vector<Handle<SceneObject>>;

    Routine BuildText(const CelebrationLevel& level, int64_t won, const Form& form, Ref<SceneObject>& text);
    Routine ShowText(SceneObject& text, Vec3 scale);
    SceneObject* AmountIn(const SceneObject& text, const Form& form) const;
    static void Add(SceneObject* object, Objects& objects);
    void Clear(Objects& objects);
    void PlayLevelSound(const Words& names) const;
    WinChips ChipsFor(const CelebrationLevel& level, const Form& form) const;

    const Form _form;
    bool _isCutShort = false;
    Objects _effects, _texts;
};

} // namespace ZodaDerira2::Strategies
