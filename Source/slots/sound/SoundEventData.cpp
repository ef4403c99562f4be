#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(SoundEventHandler, PlaySoundEffect, PlaySoundEffectFadingMusic, LoopSoundEffect, FadeSoundEffect,
               PauseAllSoundEffects, ResumeAllSoundEffects, StopAllSoundEffects, StopSoundEffect,
               StopLoopingSoundEffect, StopAllLoopingSoundEffects, SwitchMusic, SwitchMusicLoop, PlayMusic,
               PlayMusicOnce, ClearMusicName, StopMusic, PauseMusic, ResumeMusic, FadeMusic, ToggleMusic, PanStereo)
QZ_RECORD(SoundEventData, Handler, SoundName, Volume, AfterDelay, Replace, MinFadeVolume, FadeInStartTime,
          FadeInDuration, FadeOutDuration, PanValue, ProvideSource, MaxPlayingInstances, Pitch)

} // namespace ZodaDerira2
