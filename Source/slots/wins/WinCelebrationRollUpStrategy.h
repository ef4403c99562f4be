#pragma once
// Lets the machine's script celebrate wins. The strategy provides a panel, settings, sounds and chips.
//
//     "Celebrate": {"Type": "WinCelebrationRollUpStrategy", "MetaData": {"WinThresholds": [0, 10, 30, 60]}}
//     "wait Celebrate Init", "wait Celebrate Play"
//
//     function InitSkipButtonForWinCelebration() … end                          -- the panel exists, but is hidden
//     function WinCelebrationRollUpPlay()
//       Celebrate.WinCelebrationPanel:SetActive(true)
//       Celebrate:PlaySoundEffectFadingMusic(Celebrate:GetRandomSoundName(2))    -- levels are 1 to 4
//       Celebrate:CreateWinDooberUsingChipEffectEventHandler(2, 500)             -- pays the player 500
//     end
//     function ClearEffects() … end
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class WinCelebrationRollUpStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WinCelebrationRollUpStrategy>& type);

private:
    Routine Init();
    Routine Play() { return YieldFunc("WinCelebrationRollUpPlay"); }
    Routine ForcePlay(Words) { return Play(); }
    Routine PlayFromModel(Words) { co_await NextFrame(); } // does nothing: only Play and ForcePlay celebrate
    Routine LuaOverride() { co_await NextFrame(); }
    Routine WaitForTimerAndKillCelebration() { co_await NextFrame(); }
    void ClearEffects() { StartRoutine(YieldFunc("ClearEffects")); }
    void ClearEpicWinEffects() { ClearEffects(); }
    Routine YieldFunc(std::string function);

    std::string GetRandomSoundName(int32_t level) const;
    void PlaySoundEffect(const std::string& name) const { PlaySound(name); }
    void PlaySoundEffectFadingMusic(const std::string& name) const;
    void CreateWinDooberUsingChipEffectEventHandler(int32_t level, int64_t amount) const;

    std::string BundleName = "_common/zodaderira2", TemplatePathName = "Prefabs/Celebration/ChipWinRollupPanel";
    std::vector<int32_t> WinThresholds{0, 10, 30, 60};
    Words AnimationNames{"Small", "Big", "Huge", "Epic"};
    std::vector<float> AnimationLengths{2, 7, 9, 11};
    Words SoundNames{"AwardSm01,AwardSm02,AwardSm03", "AwardMed01,AwardMed02", "ChipWinHuge", "ChipWinEpic"};
    float MinimumMusicVolume = 0.2f, MusicFadeDuration = 0.4f, MusicFadeInDuration = 1.5f, MusicFadeInStartTime = 0.15f;
    bool EnableMusicFading = true;
    int32_t ContinueThreshold = 100;

    Handle<SceneObject> WinCelebrationPanel;
    std::vector<Words> ParsedSoundNames;
};

} // namespace ZodaDerira2::Strategies
