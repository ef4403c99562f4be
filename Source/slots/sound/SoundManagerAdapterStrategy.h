#pragma once
// Plays the sounds that SOUND_EVENT or a sequence requests. The stage's SoundList maps the name of each sound to a
// bundle, a folder and a file. Three optional values follow: whether to load the sound in advance, whether to wait for
// the beat of the music, and, for music, the seconds between two beats.
//
//     "MetaData": {"SoundList": {"Spin": ["fruit", "Sounds/", "Spin", "cache"],
//                                "Theme": ["fruit", "Sounds/", "Theme", "", "", "0.5"],
//                                "Clap": ["fruit", "Sounds/", "Clap", "lockincache", "sync"]}}
//     "Sounds": {"Type": "SoundManagerAdapterStrategy"}           // use only one per stage, or sounds play twice
//     "call Sounds SwitchMusicLoop Theme 0.4", "call Sounds PlaySoundEffect Spin 0.8"
//
// Sounds that aren't in the SoundList are ignored.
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
    // In a sequence, the words are the sound's name and then the following members of SoundEventData, in this order.
    void PlaySoundEffect(const Words& words); // Volume, AfterDelay, Replace, ProvideSource, MaxPlayingInstances
    // Volume, MinFadeVolume, FadeOutDuration, FadeInDuration, FadeInStartTime
    void PlaySoundEffectFadingMusic(const Words& words);
    void LoopSoundEffect(const Words& words);        // Volume, AfterDelay, Replace, ProvideSource
    void FadeLoopingSoundEffect(const Words& words); // Volume, and the fade's duration
    void StopSoundEffect(const Words& words) { Stop(Word(words, 0)); }
    void StopLoopingSoundEffect(const Words& words) { StopLoop(Word(words, 0)); }
    void StopAllLoopingSoundEffects() { Sounds().StopAllLoopingSoundEffects(); }
    void PauseAllSoundEffects() { Sounds().PauseAllSoundEffects(); }
    void ResumeAllSoundEffects() { Sounds().ResumeAllSoundEffects(); }
    void StopAllSoundEffects(); // also stops synchronizing sounds with the beat of the music

    void SwitchMusic(const Words& words);     // Volume, AfterDelay, FadeInDuration
    void SwitchMusicLoop(const Words& words); // Volume, AfterDelay, FadeInDuration
    // The words of the following methods are only numbers, without the name of a sound.
    void PlayMusic(const Words& words) { Sounds().PlayMusic(Word(words, 0, 0.0f), Word(words, 1, 0.0f)); }
    void PlayMusicOnce(const Words& words) { Sounds().PlayMusicOnce(Word(words, 0, 0.0f), Word(words, 1, 0.0f)); }
    void FadeMusic(const Words& words) { Sounds().FadeMusic(Word(words, 0, 0.5f), Word(words, 1, 0.0f)); }
    void PanStereo(const Words& words) { Sounds().PanStereo(Word(words, 0, 0.0f)); }
    void ClearMusicName(); // the next switch to the same music restarts it
    void StopMusic();
    void PauseMusic();
    void ResumeMusic();
    void ToggleMusic() {} // does nothing, but sequences may call it

private:
    SoundManager& Sounds() const { return *_sounds; }
    const Words* FindSound(const std::string& name, bool includesTransition = false) const; // null if it isn't listed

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
    void ResetBeat() {
        _loopStart = _pause = std::nullopt;
        _beat = 0;
    }

    Ref<SoundManager> _sounds;
    Words _sequenceLoops;                     // names of the loops that sequences have started
    int64_t _stateOfSequenceLoops = 0;        // the state that started these loops (SlotGame::StatesEntered)
    std::string _loop;                        // the name of the looping music
    double _beat = 0;                         // seconds between two beats of the music; 0: unknown
    std::optional<double> _loopStart, _pause; // when the loop and its pause began; only set if the beat is known
};

// Plays a random sound from SoundNames: "call Birds PlayRandomSound".
class RandomSoundAdapterSubStrategy final : public SoundManagerAdapterStrategy {
public:
    static void Describe(DescriptionOf<RandomSoundAdapterSubStrategy>& type);

private:
    void PlayRandomSound();
    Words SoundNames;
};

} // namespace ZodaDerira2::Strategies
