#pragma once
// The data of SOUND_EVENT: a sound to play, or another command for the sound system. SoundName is a name in the stage's
// SoundList.
//
//     DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = "ReelStop", .Replace = false});
#include "runtime/types/Describe.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class SoundEventHandler : int32_t {
    PlaySoundEffect,
    PlaySoundEffectFadingMusic,
    LoopSoundEffect,
    FadeSoundEffect,
    PauseAllSoundEffects,
    ResumeAllSoundEffects,
    StopAllSoundEffects,
    StopSoundEffect,
    StopLoopingSoundEffect,
    StopAllLoopingSoundEffects,
    SwitchMusic,
    SwitchMusicLoop,
    PlayMusic,
    PlayMusicOnce,
    ClearMusicName,
    StopMusic,
    PauseMusic,
    ResumeMusic,
    FadeMusic,
    ToggleMusic,
    PanStereo
};
void Describe(DescriptionOf<SoundEventHandler>& type);

struct SoundEventData {
    static void Describe(DescriptionOf<SoundEventData>& type);
    SoundEventHandler Handler = SoundEventHandler::PlaySoundEffect;
    std::string SoundName;
    float Volume = 0.5f;
    float AfterDelay = 0;
    bool Replace = true; // restarts a loop of the same sound if it is already playing
    float MinFadeVolume = 0.2f, FadeInStartTime = 0.15f, FadeInDuration = 1.5f, FadeOutDuration = 0.4f; // for the music
    float PanValue = 0; // from -1 (left) to 1 (right)
    bool ProvideSource = false;
    int32_t MaxPlayingInstances = -1; // -1: no limit
    float Pitch = 1;
};

} // namespace ZodaDerira2
