#pragma once
// Plays the sounds of a slot machine: one piece of music at a time, and any number of effects. Each is a file of a
// bundle.
//
//     SoundManager& sounds = game.Service<SoundManager>();
//     sounds.SwitchMusic("fruit", "Sounds/Theme", {.Volume = 0.4f, .FadeInDuration = 1, .Loop = true});
//     sounds.PlaySoundEffect("fruit", "Sounds/Clack", {.Volume = 0.8f, .Completed = [] { … }});
//     sounds.PlaySoundEffectFadingMusic("fruit", "Sounds/Fanfare", 1, {});    // the music is softer until it ends
//     sounds.StopLoopingSoundEffect("Clack");                                 // by the name of its file
//
// Volumes go from 0 to 1, and are multiplied by those that the player has chosen for all music and all sounds. Times
// are seconds of real time, even if the game's time runs slower. A fade's duration is the time for the whole way from 0
// to 1.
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
    void PlayMusic(float delay = 0, float fadeInDuration = 0);           // plays the last music again, or resumes it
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
        bool Replace = true;                  // restarts a loop of the same name, which otherwise continues
        bool ProvideSource = false;           // it is heard from the position of PanStereo, and has the reverb
        std::function<void()> Completed = {}; // called even if the effect isn't played
        int32_t MaxPlayingInstances = -1;     // for sounds of that name; -1: no limit
    };
    void PlaySoundEffect(const std::string& bundle, const std::string& path, const Effect& effect);
    void PlaySoundEffect(const Ref<Sound>& sound, const Effect& effect); // `sound` may be null
    struct Ducking {                                                     // lowers the music during an effect
        float MinFadeVolume = 0.2f, FadeOutDuration = 0.4f, FadeInDuration = 1.5f;
        float FadeInStartTime = 0.15f; // seconds before the effect's end
    };
    void PlaySoundEffectFadingMusic(const std::string& bundle, const std::string& path, float volume,
                                    const Ducking& ducking);
    void FadeSoundEffect(std::string_view name, float volume, float duration); // the newest one of that name, or music
    void StopSoundEffect(std::string_view name);                               // all of that name, also music
    void StopLoopingSoundEffect(std::string_view name);                        // the oldest loop of that name
    void StopAllLoopingSoundEffects();
    void PauseAllSoundEffects();
    void ResumeAllSoundEffects();
    void StopAllSoundEffects(); // looping ones start again when effects are resumed
    bool IsLoopingSoundEffectAlreadyPlaying(std::string_view name) { return FindLoop(name) != _effects.end(); }

    void PauseEverything() {
        PauseAllSoundEffects();
        PauseMusic();
    }
    void ResumeEverything() {
        ResumeAllSoundEffects();
        ResumeMusic();
    }

    void PanStereo(float pan); // for effects with ProvideSource that are new or loop; -1 is left, 1 right
    bool IsPanned() const { return _pan != 0; }
    void PanStereo(std::string_view name, float pan); // for effects that already play
    uint8_t Reverb = 0;                               // for effects with ProvideSource: see Voice

    // Loads an effect before it is needed. Locked effects stay when the cache is trimmed.
    void CacheSoundEffect(const std::string& bundle, const std::string& path, bool isLocked = false);
    void UncacheSoundEffect(const std::string& bundle, const std::string& path);
    void ClearSoundCache();

private:
    struct Track {
        Ref<Sound> sound; // only null in `_music`, while no music is chosen
        Ref<Voice> voice;
        float volume = 1, delay = 0;
        float wanted = 1, fadeDuration = 0;
        bool isPaused = false;
        bool isLooped = false; // only for music: whether PlayMusic loops it
        bool isPanned = false;

        bool Is(std::string_view name) const { return sound && sound->Name == name; }
        bool HasEnded() const { return !voice || voice->HasEnded(); }
        bool IsPlaying() const { return !HasEnded() && !isPaused; }
        void FadeTo(float to, float duration) {
            wanted = to;
            fadeDuration = duration;
        }
    };
    using Effects = std::vector<std::shared_ptr<Track>>; // each has a voice
    struct Completion {
        std::function<void()> call;
        double secondsLeft;
    };

    Routine Run();
    void Advance(Track& track, const char* volumeParameter, float seconds) const;
    Ref<Voice> Play(const Sound& sound, bool isLooped) const; // null if this game has no sound at all

    Routine SwitchTo(std::string bundle, std::string path, Music music);
    Routine BeginMusic(bool isOnce, float delay, float fadeInDuration);

    Routine Find(std::string bundle, std::string path, Ref<Sound>& sound); // in the cache or the bundle
    std::shared_ptr<Track> Start(const Ref<Sound>& sound, const Effect& effect);
    Effects::iterator FindLoop(std::string_view name); // the oldest of that name
    bool MayPlay(const std::string& name, const Effect& effect);
    Routine PlayFadingMusic(std::string bundle, std::string path, float volume, Ducking ducking);

    SlotGame& _game;
    Track _music;
    std::string _musicName;                       // the last requested loop; empty if the last request wasn't a loop
    uint32_t _lastSwitch = 0, _lastDueSwitch = 0; // numbers of switches; one is due when its delay is over
    Effects _effects;
    std::vector<Completion> _completions;
    int32_t _duckingEffects = 0;
    float _volumeBeforeDucking = 1;
    float _pan = 0;
    Dictionary<std::string, Ref<Sound>> _cache;
    HashSet<std::string> _locked;
};

} // namespace ZodaDerira2
