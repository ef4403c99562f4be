#pragma once
// Plays the sounds of a slot machine: one piece of music at a time, and any number of effects. Each sound is a file in
// a bundle.
//
//     SoundManager& sounds = game.Service<SoundManager>();
//     sounds.SwitchMusic("fruit", "Sounds/Theme", {.Volume = 0.4f, .FadeInDuration = 1, .Loop = true});
//     sounds.PlaySoundEffect("fruit", "Sounds/Clack", {.Volume = 0.8f, .Completed = [] { … }});
//     sounds.PlaySoundEffectFadingMusic("fruit", "Sounds/Fanfare", 1, {});    // lowers the music during the effect
//     sounds.StopLoopingSoundEffect("Clack");                                 // specified by its file name
//
// Volumes are from 0 to 1, and are multiplied by the player's volume settings for music and sounds. Times are in
// seconds of real time, even if the game's time runs slower. A fade's duration is the time for a change from 0 to 1.
#include "engine/assets/Assets.h"
#include "engine/audio/Mixer.h"
#include "runtime/collections/HashSet.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class SoundManager final : public Object {
public:
    explicit SoundManager(SlotGame& game);
    ~SoundManager() override;

    struct Music {
        float Volume = 1, Delay = 0, FadeInDuration = 0;
        bool Loop = false;
    };
    void SwitchMusic(const std::string& bundle, const std::string& path, const Music& music); // doesn't restart a loop
    void QueueMusic(const std::string& bundle, const std::string& path); // starts to loop when the current music ends
    void PlayMusic(float delay = 0, float fadeInDuration = 0);           // restarts or resumes the last music
    void PlayMusicOnce(float delay = 0, float fadeInDuration = 0);
    void PauseMusic();
    void ResumeMusic() { PlayMusic(); }
    void StopMusic();
    void ClearMusicName() { _musicName.clear(); } // the next switch to the same music restarts it
    void FadeMusic(float volume, float duration) { _music.FadeTo(_volumeBeforeDucking = volume, duration); }
    bool IsMusicPlaying() const { return _music.IsPlaying(); }
    double GetMusicLength() const; // 0 without music

    struct Effect {
        float Volume = 1, Delay = 0;
        bool Loop = false;
        bool Replace = true;                  // restarts a loop of the same name instead of letting it continue
        bool ProvideSource = false;           // is panned by PanStereo(), and has reverb
        std::function<void()> Completed = {}; // called even if the effect isn't played
        int32_t MaxPlayingInstances = -1;     // limit for effects with the same name; -1: no limit
    };
    void PlaySoundEffect(const std::string& bundle, const std::string& path, const Effect& effect);
    void PlaySoundEffect(const Ref<Sound>& sound, const Effect& effect); // `sound` may be null
    struct Ducking {                                                     // lowers the music during an effect
        float MinFadeVolume = 0.2f, FadeOutDuration = 0.4f, FadeInDuration = 1.5f;
        float FadeInStartTime = 0.15f; // the music returns this many seconds before the effect ends
    };
    void PlaySoundEffectFadingMusic(const std::string& bundle, const std::string& path, float volume,
                                    const Ducking& ducking);
    void FadeSoundEffect(std::string_view name, float volume, float duration); // only the newest effect, or the music
    void StopSoundEffect(std::string_view name);                               // all effects and music with that name
    void StopLoopingSoundEffect(std::string_view name);                        // only the oldest loop with that name
    void StopAllLoopingSoundEffects();
    void PauseAllSoundEffects();
    void ResumeAllSoundEffects();
    void StopAllSoundEffects(); // ResumeAllSoundEffects() restarts the loops
    bool IsLoopingSoundEffectAlreadyPlaying(std::string_view name) { return FindLoop(name) != _effects.end(); }

    void PauseEverything() {
        PauseAllSoundEffects();
        PauseMusic();
    }
    void ResumeEverything() {
        ResumeAllSoundEffects();
        ResumeMusic();
    }

    void PanStereo(float pan); // moves loops and new effects with ProvideSource; from -1 (left) to 1 (right)
    bool IsPanned() const { return _pan != 0; }
    void PanStereo(std::string_view name, float pan); // moves effects that are already playing
    uint8_t Reverb = 0;                               // the reverb of effects with ProvideSource (see Voice)

    // Loads an effect in advance. Locked effects stay in the cache when it is trimmed.
    void CacheSoundEffect(const std::string& bundle, const std::string& path, bool isLocked = false);
    void UncacheSoundEffect(const std::string& bundle, const std::string& path);
    void ClearSoundCache();

private:
    struct Track {
        Ref<Sound> sound; // only null in `_music`, while no music is selected
        Ref<Voice> voice;
        float volume = 1, delay = 0;
        float targetVolume = 1, fadeDuration = 0;
        bool isPaused = false;
        bool isLooped = false; // only for music: whether PlayMusic loops it
        bool isPanned = false;

        bool Is(std::string_view name) const { return sound && sound->Name == name; }
        bool HasEnded() const { return !voice || voice->HasEnded(); }
        bool IsPlaying() const { return !HasEnded() && !isPaused; }
        void FadeTo(float to, float duration) {
            targetVolume = to;
            fadeDuration = duration;
        }
    };
    using Effects = std::vector<std::shared_ptr<Track>>; // each track has a voice
    struct Completion {
        std::function<void()> call;
        double secondsLeft;
    };

    Routine Run();
    void Advance(Track& track, const char* volumeParameter, float seconds) const;
    Ref<Voice> CreateVoice(const Sound& sound, bool isLooped) const; // null if the game has no audio output

    Routine SwitchTo(std::string bundle, std::string path, Music music);
    Routine BeginMusic(bool isOnce, float delay, float fadeInDuration);

    Routine LoadSound(std::string bundle, std::string path, Ref<Sound>& sound); // from the cache or the bundle
    std::shared_ptr<Track> StartEffect(const Ref<Sound>& sound, const Effect& effect);
    Effects::iterator FindLoop(std::string_view name); // the oldest loop with that name
    bool MayPlay(const std::string& name, const Effect& effect);
    Routine PlayFadingMusic(std::string bundle, std::string path, float volume, Ducking ducking);

    SlotGame& _game;
    Track _music;
    std::string _musicName;                       // the last requested loop; empty if the last request wasn't a loop
    uint32_t _lastSwitch = 0, _lastDueSwitch = 0; // numbers of switches; a switch is due after its delay
    Effects _effects;
    std::vector<Completion> _completions;
    int32_t _duckingEffects = 0;
    float _volumeBeforeDucking = 1;
    float _pan = 0;
    Dictionary<std::string, Ref<Sound>> _cache;
    HashSet<std::string> _locked;
};

} // namespace ZodaDerira2
