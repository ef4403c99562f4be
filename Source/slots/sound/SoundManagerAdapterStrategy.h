#pragma once
// Plays the sounds of a machine: those that SOUND_EVENT or a sequence asks for. The stage's SoundList gives each sound
// a name, a bundle, a folder there, and a file. It may also say whether the sound is loaded in advance, whether it
// waits for the beat of the music, and, for music, the seconds between two beats.
//
//     "MetaData": {"SoundList": {"Spin": ["fruit", "Sounds/", "Spin", "cache"],
//                                "Theme": ["fruit", "Sounds/", "Theme", "", "", "0.5"],
//                                "Clap": ["fruit", "Sounds/", "Clap", "lockincache", "sync"]}}
//     "Sounds": {"Type": "SoundManagerAdapterStrategy"}           // one per stage: with two, each sound plays twice
//     "call Sounds SwitchMusicLoop Theme 0.4", "call Sounds PlaySoundEffect Spin 0.8"
//
// Sounds that aren't listed are silent.
#include "slots/sound/SoundEventData.h"
#include "slots/sound/SoundManager.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SoundManagerAdapterStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SoundManagerAdapterStrategy>& type);
    void FinalizeStrategy() override;
    void Destroyed() override;

protected:
    // The words of a sequence: a sound's name, then these members of SoundEventData, in this order.
    void PlaySoundEffect(const Words& words); // Volume, AfterDelay, Replace, ProvideSource, MaxPlayingInstances
    // Volume, MinFadeVolume, FadeOutDuration, FadeInDuration, FadeInStartTime
    void PlaySoundEffectFadingMusic(const Words& words);
    void LoopSoundEffect(const Words& words);        // Volume, AfterDelay, Replace, ProvideSource
    void FadeLoopingSoundEffect(const Words& words); // Volume, and the seconds that it takes
    void StopSoundEffect(const Words& words) { Stop(Word(words, 0)); }
    void StopLoopingSoundEffect(const Words& words) { StopLoop(Word(words, 0)); }
    void StopAllLoopingSoundEffects() { Sounds().StopAllLoopingSoundEffects(); }
    void PauseAllSoundEffects() { Sounds().PauseAllSoundEffects(); }
    void ResumeAllSoundEffects() { Sounds().ResumeAllSoundEffects(); }
    void StopAllSoundEffects(); // also forgets the music's beat

    void SwitchMusic(const Words& words);     // Volume, AfterDelay, FadeInDuration
    void SwitchMusicLoop(const Words& words); // the same
    // These don't take a sound's name: their words are only numbers.
    void PlayMusic(const Words& words) { Sounds().PlayMusic(Word(words, 0, 0.0f), Word(words, 1, 0.0f)); }
    void PlayMusicOnce(const Words& words) { Sounds().PlayMusicOnce(Word(words, 0, 0.0f), Word(words, 1, 0.0f)); }
    void FadeMusic(const Words& words) { Sounds().FadeMusic(Word(words, 0, 0.5f), Word(words, 1, 0.0f)); }
    void PanStereo(const Words& words) { Sounds().PanStereo(Word(words, 0, 0.0f)); }
    void ClearMusicName() { Sounds().ClearMusicName(); }
    void StopMusic();
    void PauseMusic();
    void ResumeMusic();
    void ToggleMusic() {} // does nothing, but sequences may call it

private:
    SoundManager& Sounds() const { return *_sounds; }
    const Words* FindSound(const std::string& name, bool isAlsoOfTransition = false) const; // null if it isn't listed

    void Handle_SOUND_EVENT(const Value& data);
    void Handle_ON_DESTROY();
    void Handle_NETWORK_REQUEST_FAILED();
    void Handle_PAUSE_MUSIC() { Sounds().PauseMusic(); }
    void Handle_RESUME_MUSIC() { Sounds().ResumeMusic(); }

    void Play(const SoundEventData& sound);
    void PlayFadingMusic(const SoundEventData& sound);
    void Loop(const SoundEventData& sound);
    void Stop(const std::string& name);
    void StopLoop(const std::string& name);
    void Switch(const SoundEventData& sound);
    void SwitchLoop(const SoundEventData& sound);

    double Now() const { return GetWorld().GameTime.Elapsed().TotalSeconds(); }
    float SecondsToBeat() const;
    void EndBeat() {
        _loopStart = _pause = std::nullopt;
        _beat = 0;
    }

    Ref<SoundManager> _sounds;
    Words _repeated;                          // loops that sequences have started
    int64_t _repeatedIn = 0;                  // the state in which they were started (SlotGame::StatesEntered)
    std::string _loop;                        // the name of the looping music
    double _beat = 0;                         // seconds between two beats of the music; 0: unknown
    std::optional<double> _loopStart, _pause; // when the loop and its pause began; only set if the beat is known
};

// Plays a random sound of its SoundNames: "call Birds PlayRandomSound".
class RandomSoundAdapterSubStrategy final : public SoundManagerAdapterStrategy {
public:
    static void Describe(DescriptionOf<RandomSoundAdapterSubStrategy>& type);

private:
    void PlayRandomSound();
    Words SoundNames;
};

} // namespace ZodaDerira2::Strategies
