#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "engine/device/Files.h"
#include "engine/scene/MethodCall.h"
#include "runtime/io/Files.h"
#include "slots/SlotStage.h"
#include "slots/sound/SoundManagerAdapterStrategy.h"

#include <sndfile.h>

namespace ZodaDerira2::Testing {
namespace {

// A slot machine whose sounds are plain tones. `PlayAndMeasure` returns the peak volume of each tenth of a second as a
// digit from 0 to 9.
struct SoundTest : testing::Test {
    SoundTest()
        : stage(R"({"Stages": {"Entry": {
              "MetaData": {"SoundList": {
                  "Theme": ["fruit", "", "Theme"], "Beat": ["fruit", "", "Theme", "", "", "0.5"],
                  "Clack": ["fruit", "", "Clack", "cache"], "Clap": ["fruit", "", "Clack", "cache", "sync"],
                  "Wind": ["fruit", "", "Wind"], "Gone": ["fruit", "", "Gone"], "Still": []}},
              "Strategies": {"Sounds": {"Type": "SoundManagerAdapterStrategy"}, "Echo": {"Type": "ReverbStrategy"}},
              "States": {"InitState": {"EnterSequence": ["wait Sounds InitializationComplete"]}}}}})") {
        for (const auto& [name, seconds, pitch] :
             {std::tuple("Theme", 4.0, 0.7f), {"Clack", 0.2, 1.1f}, {"Wind", 0.3, 0.3f}})
            stage.Host->Sounds.Add(std::string("fruit/") + name, MakeTone(name, seconds, pitch));
        stage.Game().Audio = New<AudioEvents>(stage.world.MainThread, files, mixer);
        for (const char* volume : {"MusicVolume", "SoundVolume"}) stage.Game().Audio->SetParameter(volume, 1);
        PlayAndMeasure(0.2);
    }

    Ref<Sound> MakeTone(const std::string& name, double seconds, float pitch) const {
        const std::string path = stage.Folder.path + name + ".wav";
        SF_INFO info{.samplerate = 8000, .channels = 1, .format = SF_FORMAT_WAV | SF_FORMAT_PCM_16};
        SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
        std::vector<float> samples(static_cast<size_t>(seconds * 8000));
        for (size_t i = 0; i < samples.size(); ++i) samples[i] = std::sin(static_cast<float>(i) * pitch);
        sf_writef_float(file, samples.data(), std::ssize(samples));
        sf_close(file);
        const std::string bytes = ReadTextFile(path);
        return New<Sound>(name, std::make_shared<const std::vector<uint8_t>>(bytes.begin(), bytes.end()));
    }

    std::string PlayAndMeasure(double seconds) {
        std::string heard;
        for (; seconds > 0.05; seconds -= 0.1) {
            float loudest = 0;
            for (int frame = 0; frame < 10; ++frame) {
                stage.Play(0.01);
                for (const float sample : mixer->Render(0.01)) loudest = std::max(loudest, std::abs(sample));
            }
            heard += std::to_string(std::min(static_cast<int>(loudest * 10 + 0.5f), 9));
        }
        return heard;
    }
    void Call(const char* words) { stage.Call(std::string("Sounds ") + words); }

    SlotStage stage;
    Assets files{InProject("Data")};
    Ref<Mixer> mixer = New<Mixer>(stage.clock, MixerOutput::Samples);
};

TEST_F(SoundTest, MusicContinuesWhileEffectsPlay) {
    Call("SwitchMusicLoop Theme 0.3");
    EXPECT_EQ(PlayAndMeasure(0.3), "333");
    Call("PanStereo -1");
    for (const char* silenced : {"PlaySoundEffect Still", "LoopSoundEffect Still", "SwitchMusic Still"}) Call(silenced);
    Call("PlaySoundEffect Clack 0.5");
    EXPECT_EQ(PlayAndMeasure(0.5), "88333");
    Call("PlaySoundEffect Clack 0.5");
    Call("StopSoundEffect Clack");
    EXPECT_EQ(PlayAndMeasure(0.3), "333");
    Call("PlaySoundEffectFadingMusic Wind 0 0.1 0 0 0");
    EXPECT_EQ(PlayAndMeasure(0.5), "31133");
    Call("PlaySoundEffectFadingMusic Wind 0 0.9 0 0 0"); // the music is already quieter than 0.9
    EXPECT_EQ(PlayAndMeasure(0.5), "33333");
    Call("PlaySoundEffectFadingMusic Wind 0 0.1 0 0 0");
    PlayAndMeasure(0.1);
    Call("FadeMusic 0.5");
    EXPECT_THAT(PlayAndMeasure(0.5), testing::EndsWith("55")) << "the music keeps its new volume after the effect";
    Call("SwitchMusic Clack 0.5");
    EXPECT_THAT(PlayAndMeasure(0.5), testing::AllOf(testing::StartsWith("5"), testing::EndsWith("00")))
        << "Clack plays only once";
    Call("SwitchMusicLoop Theme 0.3");
    EXPECT_EQ(PlayAndMeasure(0.2), "33");
    Call("SwitchMusic Clack 0.5");
    Call("SwitchMusicLoop Theme 0.3 0.4"); // starts after 0.4 seconds, when Clack has ended
    EXPECT_THAT(PlayAndMeasure(0.7), testing::EndsWith("500333"));
    Call("FadeLoopingSoundEffect Theme 0.1");
    EXPECT_THAT(PlayAndMeasure(0.2), testing::EndsWith("1"));
    Call("FadeMusic 0.3");
    PlayAndMeasure(0.1);

    stage.Game().Audio->SetParameter("MusicVolume", 0); // the player's volume setting for all of the game's music
    PlayAndMeasure(0.1);
    EXPECT_EQ(PlayAndMeasure(0.2), "00");
    stage.Game().Audio->SetParameter("MusicVolume", 1);
    Call("LoopSoundEffect Wind 0.2");
    EXPECT_EQ(PlayAndMeasure(0.6), "555555");
    stage.Api.DestroyGame();
    PlayAndMeasure(0.1);
    EXPECT_EQ(PlayAndMeasure(0.3), "000");
}

TEST_F(SoundTest, MusicLoopsAndRestarts) {
    Call("SwitchMusicLoop Theme 0.3");
    PlayAndMeasure(0.2);
    Call("PlayMusicOnce"); // has no effect while the music is playing
    EXPECT_THAT(PlayAndMeasure(4.2), testing::EndsWith("33"));
    Call("StopMusic");
    Call("SwitchMusic Theme 0.3");
    EXPECT_THAT(PlayAndMeasure(4.2), testing::EndsWith("0"));
    Call("PlayMusic 0.2 1"); // waits for 0.2 seconds, then fades in
    EXPECT_EQ(PlayAndMeasure(0.6), "001233");
    Call("SwitchMusicLoop Theme 0.3");
    EXPECT_THAT(PlayAndMeasure(4.2), testing::EndsWith("33"));
    Call("ClearMusicName");
    Call("SwitchMusicLoop Theme 0.6");
    EXPECT_EQ(PlayAndMeasure(0.2), "66");
    for (int times = 0; times < 2; ++times) Call("PlayMusic 0 1"); // the second call starts the fade again
    EXPECT_THAT(PlayAndMeasure(0.8), testing::EndsWith("66"));
}

TEST_F(SoundTest, SynchronizedSoundsWaitForTheBeat) {
    const auto play = [&](SoundEventHandler handler, const char* name) {
        stage.Game().Events->DispatchEvent(CoreEvents::SOUND_EVENT,
                                           SoundEventData{.Handler = handler, .SoundName = name, .FadeInDuration = 0});
    };
    play(SoundEventHandler::SwitchMusicLoop, "Beat");
    PlayAndMeasure(5.2); // the theme has started again after 4 seconds
    stage.Play(0.09);
    play(SoundEventHandler::PauseMusic, "");
    PlayAndMeasure(0.3);
    play(SoundEventHandler::PauseMusic, "");
    PlayAndMeasure(0.4);
    play(SoundEventHandler::ResumeMusic, "");
    play(SoundEventHandler::PlaySoundEffect, "Clap");
    EXPECT_EQ(PlayAndMeasure(0.5), "55995");
}

// Code that waits for the end of a sound continues even if the sound isn't allowed to play or doesn't exist.
TEST_F(SoundTest, SoundsThatCantPlayStillComplete) {
    auto& sounds = stage.Game().Service<SoundManager>();
    std::string ended;
    const auto play = [&](const char* file, char note, SoundManager::Effect effect) {
        effect.Completed = [&ended, note] { ended += note; };
        sounds.PlaySoundEffect("fruit", file, effect);
    };
    play("Clack", 'a', {});
    play("Clack", 'b', {.MaxPlayingInstances = 1});
    play("Wind", 'c', {.Loop = true});
    PlayAndMeasure(0.1);
    play("Wind", 'd', {.Loop = true, .Replace = false});
    play("Gone", 'e', {});
    PlayAndMeasure(0.1);
    EXPECT_EQ(ended, "bde");
    PlayAndMeasure(0.3);
    EXPECT_EQ(ended, "bdeac");
}

// Calls the same methods as animation clips.
TEST_F(SoundTest, AnimationClipsPlayMusicAndSounds) {
    const auto door = stage
                          .ReadTemplate(R"({"components": [{"type": "AnimationEvents", "MusicDefaultVolume": 0.3},
        {"type": "PlaySoundFromAnimator", "_loops": [true], "_volumeModifiers": [0, 0.5],
         "_audioClips": ["Bundles/_zidor/_common/zodaderira2/Sounds/Turn"]}]})")
                          ->Instantiate(&stage.View().Owner());
    const auto call = [&](const char* method, Value argument) { CallMethod(*door, method, {std::move(argument)}); };
    call("SwitchMusicEvent", std::string("fruit-Theme"));
    EXPECT_THAT(PlayAndMeasure(0.3), testing::EndsWith("33"));
    call("PlaySoundFromBundleString", std::string("fruit-Clack"));
    EXPECT_THAT(PlayAndMeasure(0.5), testing::AllOf(testing::HasSubstr("8"), testing::EndsWith("33")));
    call("PlaySoundFromBundleString", std::string("Clack")); // logs that the bundle's name is missing
    CallMethod(*door, "StopMusicEvent");
    EXPECT_THAT(PlayAndMeasure(0.3), testing::EndsWith("0"));

    stage.Player();
    auto& sounds = stage.Game().Service<SoundManager>();
    for (const int32_t index : {1, -1, 0}) call("PlayAudioClip", index);
    stage.Play(0.1);
    EXPECT_TRUE(sounds.IsLoopingSoundEffectAlreadyPlaying("Turn"));
    call("StopAudioClip", 0);
    EXPECT_FALSE(sounds.IsLoopingSoundEffectAlreadyPlaying("Turn"));
}

TEST_F(SoundTest, ReverbIsAddedToEffectsThatAreAlreadyPlaying) {
    for (const char* line : {"Echo AddReverb", "Sounds LoopSoundEffect Wind 1 0 true true"}) stage.Call(line);
    PlayAndMeasure(0.5);
    stage.Call("Echo ChangeAudioReverbPreset 9");
    PlayAndMeasure(1);
    stage.Call("Sounds StopLoopingSoundEffect Wind");
    EXPECT_THAT(PlayAndMeasure(0.3), testing::Not(testing::EndsWith("0"))) << "the sound must fade away slowly";
}

TEST_F(SoundTest, ReverbIsRemovedWithItsStrategy) {
    const uint8_t& reverb = stage.Game().Service<SoundManager>().Reverb;
    stage.Call("Echo ChangeAudioReverbPreset 9");
    EXPECT_EQ(reverb, 0);
    stage.Call("Echo AddReverb");
    for (const char* preset : {"9", "99", "cave"}) stage.Call(std::string("Echo ChangeAudioReverbPreset ") + preset);
    EXPECT_EQ(reverb, 9);
    stage.world.DestroyNow(stage.Get<AViewStrategy>("Echo"));
    EXPECT_EQ(reverb, 0);
}

} // namespace
} // namespace ZodaDerira2::Testing
