#include "slots/sound/SoundManager.h"

#include "engine/audio/AudioEvents.h"

#include <cmath>

namespace ZodaDerira2 {

static std::string KeyOf(const std::string& bundle, const std::string& path) { return bundle + ":" + path; }
static Vec3 PositionAt(float pan) { return {pan, 0, std::sqrt(std::max(0.0f, 1 - pan * pan))}; }

SoundManager::SoundManager(SlotGame& game) : _game(game) { game.StartRoutine(Run()); }

// Stops the music, and all effects that are looped or paused. Other effects play to their end.
SoundManager::~SoundManager() {
    StopMusic();
    for (const auto& effect : _effects)
        if (effect->voice->IsLooped || effect->voice->IsPaused) effect->voice->Stop();
}

// Updates all sounds once per frame.
Routine SoundManager::Run() {
    for (;; co_await NextFrame()) {
        const float seconds = _game.GetWorld().RealFrameSeconds();
        Advance(_music, "MusicVolume", seconds);
        for (const auto& effect : _effects) Advance(*effect, "SoundVolume", seconds);
        std::erase_if(_effects, [](const auto& effect) { return effect->HasEnded(); });
        std::vector<Completion> due;
        std::erase_if(_completions, [&](Completion& completion) {
            const bool isDue = completion.secondsLeft <= 0;
            completion.secondsLeft -= seconds;
            if (isDue) due.push_back(std::move(completion));
            return isDue;
        });
        for (const Completion& completion : due) completion.call();
    }
}

void SoundManager::Advance(Track& track, const char* volumeParameter, float seconds) const {
    if (!track.voice) return;
    if (!track.isPaused) track.delay -= seconds;
    const float step = track.fadeDuration > 0 ? seconds / track.fadeDuration : 1;
    track.volume += std::clamp(track.targetVolume - track.volume, -step, step);
    track.voice->IsPaused = track.isPaused || track.delay > 0;
    track.voice->Volume = track.volume * _game.Audio->GetParameter(volumeParameter);
    if (track.isPanned) track.voice->Reverb = Reverb;
}

// Creates a voice that stays paused until the first call of Advance().
Ref<Voice> SoundManager::CreateVoice(const Sound& sound, bool isLooped) const {
    if (!_game.Audio || !_game.Audio->Output()) return {};
    const Ref<Voice> voice = _game.Audio->Output()->Play(sound.File, isLooped);
    voice->IsPaused = true;
    return voice;
}

// Music

void SoundManager::SwitchMusic(const std::string& bundle, const std::string& path, const Music& music) {
    const std::string name = KeyOf(bundle, path);
    if (name != _musicName || !music.Loop) {
        _musicName = music.Loop ? name : std::string(); // so that the same music can be started as a loop later
        _game.StartRoutine(SwitchTo(bundle, path, music));
    } else if (_music.volume == 0) {
        FadeMusic(music.Volume, 0.5f);
    }
}

Routine SoundManager::SwitchTo(std::string bundle, std::string path, Music music) {
    const uint32_t number = ++_lastSwitch;
    for (float left = music.Delay; left > 0; left -= _game.GetWorld().RealFrameSeconds()) co_await NextFrame();
    _lastDueSwitch = std::max(_lastDueSwitch, number);
    Ref<Sound> sound;
    co_await _game.GetAsset(bundle, path, sound);
    if (!sound)
        co_return QzLogger::LogError("Slots", "Unable to load missing music: bundle[{0}] name[{1}]", bundle, path);
    if (number != _lastDueSwitch) co_return;
    if (_music.voice) _music.voice->Stop();
    _music = {.sound = sound, .volume = music.Volume, .targetVolume = music.Volume, .isLooped = music.Loop};
    _volumeBeforeDucking = music.Volume;
    co_await BeginMusic(false, 0, music.FadeInDuration);
}

// Starts or resumes the current music. Music that is already playing continues.
Routine SoundManager::BeginMusic(bool isOnce, float delay, float fadeInDuration) {
    for (; delay > 0; delay -= _game.GetWorld().RealFrameSeconds()) co_await NextFrame();
    if (!_music.sound) co_return;
    const bool isLooped = _music.isLooped && !isOnce;
    if (_music.HasEnded()) _music.voice = CreateVoice(*_music.sound, isLooped);
    if (_music.voice && isLooped) _music.voice->IsLooped = true;
    _music.isPaused = false;
    if (fadeInDuration <= 0) co_return;
    _music.FadeTo(std::max(_music.volume, _music.targetVolume), fadeInDuration); // may still be fading in
    _music.volume = 0;
}

void SoundManager::PlayMusic(float delay, float fadeInDuration) {
    _game.StartRoutine(BeginMusic(false, delay, fadeInDuration));
}
void SoundManager::PlayMusicOnce(float delay, float fadeInDuration) {
    _game.StartRoutine(BeginMusic(true, delay, fadeInDuration));
}

void SoundManager::QueueMusic(const std::string& bundle, const std::string& path) {
    float left = 0;
    if (IsMusicPlaying()) {
        _music.isLooped = _music.voice->IsLooped = false;
        left = static_cast<float>(_music.voice->Seconds() - _music.voice->Played());
    }
    SwitchMusic(bundle, path, {.Delay = left, .Loop = true});
}

void SoundManager::PauseMusic() { _music.isPaused = true; }

void SoundManager::StopMusic() {
    _lastDueSwitch = ++_lastSwitch;
    if (_music.voice) _music.voice->Stop();
    _music = {};
    ClearMusicName();
}

double SoundManager::GetMusicLength() const { return _music.voice ? _music.voice->Seconds() : 0; }

// Effects

Routine SoundManager::LoadSound(std::string bundle, std::string path, Ref<Sound>& sound) {
    static constexpr int32_t cMaxCached = 30, cCachedAfterTrim = 20;
    const std::string key = KeyOf(bundle, path);
    if (const Ref<Sound>* cached = _cache.Find(key)) {
        sound = *cached;
        co_return;
    }
    co_await _game.GetAsset(bundle, path, sound);
    if (!sound) {
        QzLogger::LogError("Slots", "Unable to load missing sfx: bundle[{0}] name[{1}]", bundle, path);
        co_return;
    }
    if (_cache.Count() > cMaxCached)
        for (const auto& [other, unused] : Dictionary(_cache))
            if (_cache.Count() > cCachedAfterTrim && !_locked.Contains(other)) _cache.Remove(other);
    _cache[key] = sound;
}

void SoundManager::CacheSoundEffect(const std::string& bundle, const std::string& path, bool isLocked) {
    const auto load = [](SoundManager* self, std::string from, std::string name) -> Routine {
        Ref<Sound> sound;
        co_await self->LoadSound(std::move(from), std::move(name), sound);
    };
    if (isLocked) _locked.Add(KeyOf(bundle, path));
    _game.StartRoutine(load(this, bundle, path));
}
void SoundManager::UncacheSoundEffect(const std::string& bundle, const std::string& path) {
    _cache.Remove(KeyOf(bundle, path));
    _locked.Remove(KeyOf(bundle, path));
}
void SoundManager::ClearSoundCache() {
    _cache.Clear();
    _locked.Clear();
}

void SoundManager::PlaySoundEffect(const std::string& bundle, const std::string& path, const Effect& effect) {
    const auto play = [](SoundManager* self, std::string from, std::string name, Effect wanted) -> Routine {
        Ref<Sound> sound;
        co_await self->LoadSound(std::move(from), std::move(name), sound);
        self->PlaySoundEffect(sound, wanted);
    };
    _game.StartRoutine(play(this, bundle, path, effect));
}
void SoundManager::PlaySoundEffect(const Ref<Sound>& sound, const Effect& effect) { StartEffect(sound, effect); }

std::shared_ptr<SoundManager::Track> SoundManager::StartEffect(const Ref<Sound>& sound, const Effect& effect) {
    const Ref<Voice> voice = sound && MayPlay(sound->Name, effect) ? CreateVoice(*sound, effect.Loop) : nullptr;
    if (effect.Completed) _completions.push_back({effect.Completed, voice ? voice->Seconds() : 0});
    if (!voice) return {};
    if (effect.ProvideSource) voice->Position = PositionAt(_pan);
    return _effects.emplace_back(std::make_shared<Track>(Track{.sound = sound,
                                                               .voice = voice,
                                                               .volume = effect.Volume,
                                                               .delay = effect.Delay,
                                                               .targetVolume = effect.Volume,
                                                               .isPanned = effect.ProvideSource}));
}

bool SoundManager::MayPlay(const std::string& name, const Effect& effect) {
    if (effect.Loop && IsLoopingSoundEffectAlreadyPlaying(name)) {
        if (!effect.Replace) return false;
        StopLoopingSoundEffect(name);
    }
    const auto plays = [&](const auto& other) { return other->IsPlaying() && other->delay <= 0 && other->Is(name); };
    return effect.MaxPlayingInstances == -1 || std::ranges::count_if(_effects, plays) < effect.MaxPlayingInstances;
}

void SoundManager::PlaySoundEffectFadingMusic(const std::string& bundle, const std::string& path, float volume,
                                              const Ducking& ducking) {
    _game.StartRoutine(PlayFadingMusic(bundle, path, volume, ducking));
}

// If several effects overlap, the first one lowers the music's volume, and the last one restores it. FadeMusic() may
// change the volume to restore in the meantime.
Routine SoundManager::PlayFadingMusic(std::string bundle, std::string path, float volume, Ducking ducking) {
    Ref<Sound> sound;
    co_await LoadSound(std::move(bundle), std::move(path), sound);
    const auto effect = StartEffect(sound, {.Volume = volume});
    if (!effect || !IsMusicPlaying()) co_return;
    if (_duckingEffects++ == 0) {
        _volumeBeforeDucking = _music.targetVolume;
        _music.FadeTo(std::min(ducking.MinFadeVolume, _volumeBeforeDucking), ducking.FadeOutDuration);
    }
    while (!effect->HasEnded() && effect->voice->Played() < effect->voice->Seconds() - ducking.FadeInStartTime)
        co_await NextFrame();
    if (--_duckingEffects == 0) _music.FadeTo(_volumeBeforeDucking, ducking.FadeInDuration);
}

void SoundManager::FadeSoundEffect(std::string_view name, float volume, float duration) {
    const auto newest = std::find_if(_effects.rbegin(), _effects.rend(), [&](const auto& e) { return e->Is(name); });
    if (newest != _effects.rend())
        (*newest)->FadeTo(volume, duration);
    else if (_music.Is(name))
        FadeMusic(volume, duration);
}

// Also moves loops that are already playing. Otherwise, a loop that started when a reel stopped would stay on that
// reel's side.
void SoundManager::PanStereo(float pan) {
    _pan = pan;
    for (const auto& effect : _effects)
        if (effect->isPanned && effect->voice->IsLooped) effect->voice->Position = PositionAt(pan);
}
void SoundManager::PanStereo(std::string_view name, float pan) {
    for (const auto& effect : _effects)
        if (effect->Is(name)) effect->voice->Position = PositionAt(pan);
}

void SoundManager::StopSoundEffect(std::string_view name) {
    for (const auto& effect : _effects)
        if (effect->Is(name)) effect->voice->Stop();
    std::erase_if(_effects, [&](const auto& effect) { return effect->Is(name); });
    if (_music.Is(name)) StopMusic();
}

void SoundManager::StopLoopingSoundEffect(std::string_view name) {
    const auto oldest = FindLoop(name);
    if (oldest == _effects.end()) return;
    (*oldest)->voice->Stop();
    _effects.erase(oldest);
}
void SoundManager::StopAllLoopingSoundEffects() {
    std::erase_if(_effects, [](const auto& effect) {
        if (effect->voice->IsLooped) effect->voice->Stop();
        return effect->voice->IsLooped;
    });
}

void SoundManager::PauseAllSoundEffects() {
    for (const auto& effect : _effects) effect->isPaused = true;
}
void SoundManager::ResumeAllSoundEffects() {
    for (const auto& effect : _effects) effect->isPaused = false;
}

void SoundManager::StopAllSoundEffects() {
    std::erase_if(_effects, [this](const auto& effect) {
        effect->voice->Stop();
        if (!effect->voice->IsLooped) return true;
        const Ref<Voice> stopped = std::exchange(effect->voice, CreateVoice(*effect->sound, true));
        effect->voice->Position = stopped->Position;
        effect->isPaused = true;
        return false;
    });
}

SoundManager::Effects::iterator SoundManager::FindLoop(std::string_view name) {
    return std::ranges::find_if(_effects,
                                [&](const auto& effect) { return effect->voice->IsLooped && effect->Is(name); });
}

} // namespace ZodaDerira2
