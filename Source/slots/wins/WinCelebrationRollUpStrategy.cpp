#include "slots/wins/WinCelebrationRollUpStrategy.h"

#include "runtime/text/Strings.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/sound/SoundEventData.h"
#include "slots/wins/WinChips.h"

namespace ZodaDerira2::Strategies {

void WinCelebrationRollUpStrategy::Describe(DescriptionOf<WinCelebrationRollUpStrategy>& type) {
    using Self = WinCelebrationRollUpStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, BundleName, TemplatePathName, WinThresholds, AnimationNames, AnimationLengths, SoundNames,
            MinimumMusicVolume, MusicFadeDuration, MusicFadeInDuration, MusicFadeInStartTime, EnableMusicFading,
            ContinueThreshold, WinCelebrationPanel, ParsedSoundNames)
    QZ_EACH(QZ_STRATEGY_METHOD, Init, Play, ForcePlay, PlayFromModel, LuaOverride, WaitForTimerAndKillCelebration,
            ClearEffects, ClearEpicWinEffects)
    type.Method("GetRandomSoundName", &Self::GetRandomSoundName, {"level"});
    type.Method("PlaySoundEffect", &Self::PlaySoundEffect, {"name"});
    type.Method("PlaySoundEffectFadingMusic", &Self::PlaySoundEffectFadingMusic, {"name"});
    type.Method("CreateWinDooberUsingChipEffectEventHandler", &Self::CreateWinDooberUsingChipEffectEventHandler,
                {"level", "amount"});
}

Routine WinCelebrationRollUpStrategy::Init() {
    Ref<SceneObject> panel;
    co_await BuildSceneObject(*this, BundleName, TemplatePathName, panel,
                              {.anchor = AnchorLocation::MiddleCenter, .offset = {0, 0, -200}});
    if (panel) panel->SetActive(false);
    WinCelebrationPanel = panel.Get();
    co_await YieldFunc("InitSkipButtonForWinCelebration");
    for (const std::string& names : SoundNames) {
        const auto parts = Split(names, ',');
        ParsedSoundNames.emplace_back(parts.begin(), parts.end());
    }
}

Routine WinCelebrationRollUpStrategy::YieldFunc(std::string function) {
    if (const auto script = Game().Service<LuaGameScriptsManager>().GetScript(LuaGameScriptsManager::cGameScript))
        co_await script->Run(function);
    else
        co_await NextFrame();
}

std::string WinCelebrationRollUpStrategy::GetRandomSoundName(int32_t level) const {
    const auto names = Split(SoundNames.at(static_cast<size_t>(level - 1)), ',');
    return std::string(names[static_cast<size_t>(Game().Random.Range(0, static_cast<int32_t>(names.size()) - 1))]);
}

void WinCelebrationRollUpStrategy::PlaySoundEffectFadingMusic(const std::string& name) const {
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.Handler = SoundEventHandler::PlaySoundEffectFadingMusic,
                                                          .SoundName = name,
                                                          .MinFadeVolume = MinimumMusicVolume,
                                                          .FadeInStartTime = MusicFadeInStartTime,
                                                          .FadeInDuration = MusicFadeInDuration,
                                                          .FadeOutDuration = MusicFadeDuration});
}

void WinCelebrationRollUpStrategy::CreateWinDooberUsingChipEffectEventHandler(int32_t level, int64_t amount) const {
    static constexpr const char* cLevels[] = {"SMALL", "MEDIUM", "HUGE", "EPIC"};
    const bool isKnown = level >= 1 && level <= std::ssize(cLevels);
    if (!isKnown)
        QzLogger::LogError(
            "LUA",
            "CreateWinDooberUsingChipEffectEventHandler: legacy chip effect eventhandler only takes in 1 "
            "through 4, you used {0}",
            level);
    const auto claim = New<ShownClaim>(Game(), Game().Service<CurrencyClaimer>().AddCurrencyClaim(amount));
    ShowChips(Game(), claim, ChipsOf(isKnown ? cLevels[level - 1] : ""));
}

} // namespace ZodaDerira2::Strategies
