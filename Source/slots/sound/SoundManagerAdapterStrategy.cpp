#include "slots/sound/SoundManagerAdapterStrategy.h"

#include "slots/stages/StageController.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SoundManagerAdapterStrategy, AViewStrategy, (),
            (PlaySoundEffect, PlaySoundEffectFadingMusic, LoopSoundEffect, PauseAllSoundEffects, ResumeAllSoundEffects,
             StopAllSoundEffects, StopSoundEffect, StopLoopingSoundEffect, StopAllLoopingSoundEffects, SwitchMusic,
             SwitchMusicLoop, FadeLoopingSoundEffect, PlayMusic, PlayMusicOnce, ClearMusicName, StopMusic, PauseMusic,
             ResumeMusic, FadeMusic, ToggleMusic, PanStereo))
QZ_STRATEGY(RandomSoundAdapterSubStrategy, SoundManagerAdapterStrategy, (SoundNames), (PlayRandomSound))

// Returns the path of an entry in the SoundList: its folder and its file name.
static std::string PathOf(const Words& sound) { return Word(sound, 1) + Word(sound, 2); }

void SoundManagerAdapterStrategy::FinalizeStrategy() {
    using Self = SoundManagerAdapterStrategy;
    _sounds = RefTo(&Game().Service<SoundManager>());
    if (const auto* metaData = Game().Service<StageController>().CurrentMetaData())
        for (const auto& [name, sound] : metaData->SoundList)
            if (const std::string mode = Word(sound, 3); mode == "cache" || mode == "lockincache")
                Sounds().CacheSoundEffect(sound[0], PathOf(sound), mode == "lockincache");
    On(CoreEvents::ON_DESTROY, &Self::Handle_ON_DESTROY);
    On(CoreEvents::SOUND_EVENT, &Self::Handle_SOUND_EVENT);
    On(CoreEvents::NETWORK_REQUEST_FAILED, &Self::Handle_NETWORK_REQUEST_FAILED);
    On("PAUSE_MUSIC", &Self::Handle_PAUSE_MUSIC);
    On("RESUME_MUSIC", &Self::Handle_RESUME_MUSIC);
    Values().Set("MusicVolume", 0.5f);
}

void SoundManagerAdapterStrategy::Destroyed() {
    if (_sounds) _sounds->StopAllLoopingSoundEffects();
}
void SoundManagerAdapterStrategy::Handle_ON_DESTROY() { Sounds().StopMusic(); }

// Stops the loops that the current state has started, because the failure has ended the sequence that would have
// stopped them.
void SoundManagerAdapterStrategy::Handle_NETWORK_REQUEST_FAILED() {
    if (_stateOfSequenceLoops != Game().StatesEntered) return;
    for (const std::string& name : std::exchange(_sequenceLoops, {})) StopLoop(name);
}

const Words* SoundManagerAdapterStrategy::FindSound(const std::string& name, bool includesTransition) const {
    const auto& stages = Game().Service<StageController>();
    for (const StageConfig* stage :
         {stages.GetCurrentStage(), includesTransition ? stages.GetCurrentTransition() : nullptr})
        if (stage && stage->MetaData)
            if (const Words* sound = stage->MetaData->SoundList.Find(name)) return sound->empty() ? nullptr : sound;
    return nullptr;
}

void SoundManagerAdapterStrategy::Handle_SOUND_EVENT(const Value& data) {
    if (!data.Is<SoundEventData>()) return;
    const auto& sound = data.As<SoundEventData>();
    switch (sound.Handler) {
        using enum SoundEventHandler;
    case PlaySoundEffect: return Play(sound);
    case PlaySoundEffectFadingMusic: return PlayFadingMusic(sound);
    case LoopSoundEffect: return Loop(sound);
    case FadeSoundEffect:
    case StopSoundEffect: return Stop(sound.SoundName);
    case PauseAllSoundEffects: return Sounds().PauseAllSoundEffects();
    case ResumeAllSoundEffects: return Sounds().ResumeAllSoundEffects();
    case StopLoopingSoundEffect: return StopLoop(sound.SoundName);
    case StopAllLoopingSoundEffects: return Sounds().StopAllLoopingSoundEffects();
    case SwitchMusic: return Switch(sound);
    case SwitchMusicLoop: return SwitchLoop(sound);
    case PlayMusic: return Sounds().PlayMusic(sound.AfterDelay, sound.FadeInDuration);
    case PlayMusicOnce: return Sounds().PlayMusicOnce(sound.AfterDelay, sound.FadeInDuration);
    case ClearMusicName: return this->ClearMusicName();
    case StopMusic: return this->StopMusic();
    case PauseMusic: return this->PauseMusic();
    case ResumeMusic: return this->ResumeMusic();
    case FadeMusic: return Sounds().FadeMusic(sound.Volume, sound.FadeOutDuration);
    case PanStereo: return Sounds().PanStereo(sound.PanValue);
    case StopAllSoundEffects: // only sequences can do this
    case ToggleMusic: return;
    }
}

// Effects

void SoundManagerAdapterStrategy::PlaySoundEffect(const Words& words) {
    Play({.SoundName = Word(words, 0),
          .Volume = Word(words, 1, 0.5f),
          .AfterDelay = Word(words, 2, 0.0f),
          .Replace = Word(words, 3, "true") == "true",
          .ProvideSource = Word(words, 4) == "true",
          .MaxPlayingInstances = Word(words, 5, -1)});
}
void SoundManagerAdapterStrategy::Play(const SoundEventData& sound) {
    const Words* file = FindSound(sound.SoundName, true);
    if (!file) return;
    Sounds().PlaySoundEffect((*file)[0], PathOf(*file),
                             {.Volume = sound.Volume,
                              .Delay = sound.AfterDelay + (Word(*file, 4) == "sync" ? SecondsToBeat() : 0),
                              .Replace = sound.Replace,
                              .ProvideSource = sound.ProvideSource || Sounds().IsPanned(),
                              .MaxPlayingInstances = sound.MaxPlayingInstances});
}

void SoundManagerAdapterStrategy::PlaySoundEffectFadingMusic(const Words& words) {
    PlayFadingMusic({.SoundName = Word(words, 0),
                     .Volume = Word(words, 1, 0.5f),
                     .MinFadeVolume = Word(words, 2, 0.2f),
                     .FadeInStartTime = Word(words, 5, 0.15f),
                     .FadeInDuration = Word(words, 4, 1.5f),
                     .FadeOutDuration = Word(words, 3, 0.4f)});
}
void SoundManagerAdapterStrategy::PlayFadingMusic(const SoundEventData& sound) {
    if (const Words* file = FindSound(sound.SoundName, true))
        Sounds().PlaySoundEffectFadingMusic((*file)[0], PathOf(*file), sound.Volume,
                                            {.MinFadeVolume = sound.MinFadeVolume,
                                             .FadeOutDuration = sound.FadeOutDuration,
                                             .FadeInDuration = sound.FadeInDuration,
                                             .FadeInStartTime = sound.FadeInStartTime});
}

void SoundManagerAdapterStrategy::LoopSoundEffect(const Words& words) {
    if (std::exchange(_stateOfSequenceLoops, Game().StatesEntered) != Game().StatesEntered) _sequenceLoops.clear();
    _sequenceLoops.push_back(Word(words, 0));
    Loop({.SoundName = Word(words, 0),
          .Volume = Word(words, 1, 0.5f),
          .AfterDelay = Word(words, 2, 0.0f),
          .Replace = Word(words, 3, "true") == "true",
          .ProvideSource = Word(words, 4) == "true"});
}
void SoundManagerAdapterStrategy::Loop(const SoundEventData& sound) {
    if (const Words* file = FindSound(sound.SoundName))
        Sounds().PlaySoundEffect((*file)[0], PathOf(*file),
                                 {.Volume = sound.Volume,
                                  .Delay = sound.AfterDelay,
                                  .Loop = true,
                                  .Replace = sound.Replace,
                                  .ProvideSource = sound.ProvideSource || Sounds().IsPanned()});
}

void SoundManagerAdapterStrategy::FadeLoopingSoundEffect(const Words& words) {
    if (const Words* file = FindSound(Word(words, 0)))
        Sounds().FadeSoundEffect(Word(*file, 2), Word(words, 1, 0.5f), Word(words, 2, 0.0f));
}
void SoundManagerAdapterStrategy::Stop(const std::string& name) {
    if (const Words* file = FindSound(name)) Sounds().StopSoundEffect(Word(*file, 2));
}
void SoundManagerAdapterStrategy::StopLoop(const std::string& name) {
    if (const Words* file = FindSound(name)) Sounds().StopLoopingSoundEffect(Word(*file, 2));
}
void SoundManagerAdapterStrategy::StopAllSoundEffects() {
    Sounds().StopAllSoundEffects();
    ResetBeat();
}

// Music

static SoundEventData MusicIn(const Words& words) {
    return {.SoundName = Word(words, 0),
            .Volume = Word(words, 1, 0.5f),
            .AfterDelay = Word(words, 2, 0.0f),
            .FadeInDuration = Word(words, 3, 0.0f)};
}
void SoundManagerAdapterStrategy::SwitchMusic(const Words& words) { Switch(MusicIn(words)); }
void SoundManagerAdapterStrategy::SwitchMusicLoop(const Words& words) { SwitchLoop(MusicIn(words)); }

void SoundManagerAdapterStrategy::Switch(const SoundEventData& sound) {
    const Words* file = FindSound(sound.SoundName);
    if (!file) return;
    Sounds().SwitchMusic((*file)[0], PathOf(*file),
                         {.Volume = sound.Volume, .Delay = sound.AfterDelay, .FadeInDuration = sound.FadeInDuration});
    Values().Set("MusicVolume", sound.Volume);
    _loop.clear(); // so that SwitchLoop() can start the same loop again
    ResetBeat();
}

void SoundManagerAdapterStrategy::SwitchLoop(const SoundEventData& sound) {
    const Words* file = sound.SoundName == _loop ? nullptr : FindSound(sound.SoundName);
    if (!file) return;
    Sounds().SwitchMusic(
        (*file)[0], PathOf(*file),
        {.Volume = sound.Volume, .Delay = sound.AfterDelay, .FadeInDuration = sound.FadeInDuration, .Loop = true});
    Values().Set("MusicVolume", sound.Volume);
    _loop = sound.SoundName;
    ResetBeat();
    if (const std::string beat = Word(*file, 5); !beat.empty()) {
        _beat = Parse<double>(beat);
        _loopStart = Now();
    }
}

void SoundManagerAdapterStrategy::ClearMusicName() {
    _loop.clear();
    Sounds().ClearMusicName();
}
void SoundManagerAdapterStrategy::StopMusic() {
    _loop.clear();
    Sounds().StopMusic();
    ResetBeat();
}
void SoundManagerAdapterStrategy::PauseMusic() {
    const bool wasPaused = _pause && !Sounds().IsMusicPlaying();
    Sounds().PauseMusic();
    if (_loopStart && !wasPaused) _pause = Now();
}
void SoundManagerAdapterStrategy::ResumeMusic() {
    Sounds().ResumeMusic();
    if (_loopStart && _pause) *_loopStart += Now() - *_pause;
    _pause = std::nullopt;
}

float SoundManagerAdapterStrategy::SecondsToBeat() const {
    if (!Sounds().IsMusicPlaying() || !_loopStart || _beat <= 0) return 0;
    const double passed = Now() - *_loopStart, length = Sounds().GetMusicLength();
    const double sinceBeat = std::fmod(length > 0 ? std::fmod(passed, length) : passed, _beat);
    return sinceBeat > 0 ? static_cast<float>(_beat - sinceBeat) : 0;
}

void RandomSoundAdapterSubStrategy::PlayRandomSound() {
    if (SoundNames.empty()) return;
    const int32_t chosen = Game().Random.Range(0, static_cast<int32_t>(SoundNames.size()) - 1);
    PlaySoundEffect({SoundNames[static_cast<size_t>(chosen)]});
}

} // namespace ZodaDerira2::Strategies
