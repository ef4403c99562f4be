#include "engine/audio/Mixer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioEvents.h"
#include "runtime/time/ManualClock.h"

#include <filesystem>
#include <fstream>
#include <sndfile.h>

namespace Qz::Engine {
namespace {

// A mixer that plays tones of equal loudness. Their files are in a temporary folder.
class MixerTest : public testing::Test {
protected:
    MixerTest() {
        std::filesystem::create_directories(_data + "/sounds/bank");
        WriteTone("beep", 0.3);
        WriteTone("hum", 0.1);
        WriteTone("song", 1);
        std::ofstream(_data + "/sounds/bank/events.json") << R"({
            "hum": {"sounds": ["hum"], "isLooped": true, "volume": 0.5},
            "quiet": {"stops": ["hum"]},
            "chirp": {"sounds": ["beep"]},
            "music": {"group": "music", "byState": [["lobby", "song"]], "volumeParameter": "MusicVolume"},
            "silence": {"sets": [["music", ""]]}})";
    }
    ~MixerTest() override { std::filesystem::remove_all(_data); }

    void WriteTone(const std::string& name, double seconds) const {
        SF_INFO info{.samplerate = 8000, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
        SNDFILE* file = sf_open((_data + "/sounds/bank/" + name + ".ogg").c_str(), SFM_WRITE, &info);
        std::vector<float> samples(static_cast<size_t>(seconds * 8000));
        for (size_t i = 0; i < samples.size(); ++i)
            samples[i] = 0.5f * static_cast<float>(std::sin(static_cast<double>(i) * 0.3));
        sf_writef_float(file, samples.data(), std::ssize(samples));
        sf_close(file);
    }

    Ref<AudioEvents> Open(MixerOutput output) {
        mixer = New<Mixer>(clock, output);
        const auto audio = New<AudioEvents>(main, files, mixer);
        audio->LoadBank("bank");
        return audio;
    }

    // Advances the time by `seconds`, then returns the peak level of the output.
    float Loudness(AudioEvents& audio, double seconds = 0.2) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        audio.Update(seconds);
        mixer->Render(0.1); // skips the time in which the volume is still changing
        float loudest = 0;
        for (const float sample : mixer->Render(0.1)) loudest = std::max(loudest, std::abs(sample));
        return loudest;
    }

    const std::string _data = testing::TempDir() + "qz_mixer_" + std::to_string(::getpid());
    ManualClock clock;
    SynchronizationContext main;
    Assets files{_data};
    Ref<Mixer> mixer;
};

TEST_F(MixerTest, VolumeParametersSetTheLoudness) {
    const auto audio = Open(MixerOutput::Samples);
    EXPECT_EQ(Loudness(*audio), 0);
    const uint32_t hum = audio->Post("hum");
    const float loud = Loudness(*audio);
    EXPECT_GT(loud, 0.1f);
    audio->SetParameter("SoundVolume", 0.5f);
    EXPECT_NEAR(Loudness(*audio), loud / 2, loud / 10);
    audio->SetParameterOf(hum, "PerSoundVolume", 0.5f);
    EXPECT_NEAR(Loudness(*audio), loud / 4, loud / 10);
    audio->GlideParameter("SoundVolume", 0, 1);
    EXPECT_GT(Loudness(*audio, 0.5), 0);
    EXPECT_EQ(Loudness(*audio, 0.5), 0);
    audio->SetParameter("SoundVolume", 1);
    EXPECT_GT(Loudness(*audio), 0);
    audio->Post("quiet");
    EXPECT_EQ(Loudness(*audio), 0);
}

TEST_F(MixerTest, SwitchesSelectTheMusic) {
    const auto audio = Open(MixerOutput::Samples);
    audio->Post("music");
    EXPECT_EQ(Loudness(*audio), 0);
    audio->SetSwitch("music", "lobby");
    EXPECT_GT(Loudness(*audio), 0);
    audio->Post("silence");
    EXPECT_EQ(Loudness(*audio), 0);
}

TEST_F(MixerTest, PlayingASoundTwiceAtOnceIsNoLouder) {
    const auto audio = Open(MixerOutput::Samples);
    audio->Post("beep");
    const float once = Loudness(*audio, 0.02);
    EXPECT_GT(once, 0.1f);
    for (int frame = 0; frame < 10; ++frame) Loudness(*audio, 0.1); // until the beep has ended
    audio->Post("beep");
    audio->Post("beep");
    audio->Post("chirp"); // the same sound
    EXPECT_NEAR(Loudness(*audio, 0.02), once, once / 10);
}

// Cards are dealt this quickly.
TEST_F(MixerTest, ASoundIsPlayedAgainAfterATenthOfASecond) {
    const auto audio = Open(MixerOutput::Samples);
    audio->Post("beep");
    audio->Update(0.1); // the sound card is late and hasn't played anything yet
    bool hasEnded = false;
    audio->Post("chirp", nullptr, [&](uint32_t) { hasEnded = true; });
    main.Pump();
    EXPECT_FALSE(hasEnded);
}

TEST_F(MixerTest, StoppedSoundsDontClick) {
    Open(MixerOutput::Samples);
    float last = 0;
    const auto largestStep = [&](double seconds) {
        float largest = 0;
        for (const float sample : mixer->Render(seconds))
            largest = std::max(largest, std::abs(sample - std::exchange(last, sample)));
        return largest;
    };
    const Ref<Voice> song = mixer->Play(files.TrySound("bank/song")->File);
    const float usual = largestStep(0.1);
    song->Stop();
    for (int frame = 0; frame < 3; ++frame) { // sound cards don't ask for new samples in each frame
        clock.Advance(TimeSpan::FromSeconds(0.016));
        mixer->Update();
    }
    EXPECT_LT(largestStep(0.1), usual * 1.5f);
    clock.Advance(TimeSpan::FromSeconds(0.1));
    mixer->Update();
    EXPECT_TRUE(song->HasEnded());
}

TEST_F(MixerTest, EndCallbacksRunWhenTheSoundHasEnded) {
    for (const MixerOutput output : {MixerOutput::None, MixerOutput::Samples}) {
        const auto audio = Open(output);
        std::vector<uint32_t> ended;
        const auto recordEnd = [&](uint32_t playing) { ended.push_back(playing); };
        const uint32_t beep = audio->Post("beep", nullptr, recordEnd), hum = audio->Post("hum", nullptr, recordEnd);
        EXPECT_EQ(audio->Post("unknown", nullptr, recordEnd), 0u);
        const auto play = [&](double seconds) {
            for (double played = 0; played < seconds; played += 0.02) {
                clock.Advance(TimeSpan::FromSeconds(0.02));
                audio->Update(0.02);
                if (output == MixerOutput::Samples) mixer->Render(0.02);
            }
            main.Pump();
        };
        play(0.24);
        EXPECT_TRUE(ended.empty());
        play(0.14);
        EXPECT_THAT(ended, testing::ElementsAre(beep));
        play(1);
        audio->Stop(hum);
        EXPECT_EQ(ended.size(), 1u);
        main.Pump();
        EXPECT_THAT(ended, testing::ElementsAre(beep, hum));
    }
}

TEST_F(MixerTest, VoicesCanPauseAndChangeLoopingWhilePlaying) {
    const Ref<Sound> song = files.TrySound("bank/song");
    ASSERT_TRUE(song);
    EXPECT_EQ(song->Name, "song");
    EXPECT_FALSE(files.TrySound("bank/missing"));
    for (const MixerOutput output : {MixerOutput::None, MixerOutput::Samples}) {
        const Ref<Mixer> player = New<Mixer>(clock, output);
        const Ref<Voice> voice = player->Play(song->File, true);
        const auto play = [&](double seconds) {
            for (double played = 0; played < seconds - 0.001; played += 0.01) {
                clock.Advance(TimeSpan::FromSeconds(0.01));
                if (output == MixerOutput::None)
                    player->Update();
                else
                    player->Render(0.01);
            }
        };
        EXPECT_NEAR(voice->Seconds(), 1, 0.001);
        play(1.3);
        EXPECT_NEAR(voice->Played(), 0.3, 0.03);
        voice->IsPaused = true;
        play(3);
        EXPECT_NEAR(voice->Played(), 0.3, 0.03);
        voice->IsPaused = false;
        voice->IsLooped = false; // takes effect although the next repetitions are already in the buffers
        play(0.6);
        EXPECT_FALSE(voice->HasEnded());
        play(0.2);
        EXPECT_TRUE(voice->HasEnded());

        const Ref<Voice> longer = player->Play(song->File);
        play(0.9);
        longer->IsLooped = true; // takes effect although the whole song is already in the buffers
        play(1.5);
        EXPECT_FALSE(longer->HasEnded());
        EXPECT_NEAR(longer->Played(), 0.4, 0.03);
    }
}

TEST_F(MixerTest, SoundsContinueAfterReconnecting) {
    const auto audio = Open(MixerOutput::Samples);
    const Ref<Voice> song = mixer->Play(files.TrySound("bank/song")->File);
    mixer->Render(0.6);
    mixer->Mute(true);
    EXPECT_EQ(Loudness(*audio, 0.1), 0);
    mixer->Mute(false); // reconnects
    EXPECT_GT(Loudness(*audio), 0);
    EXPECT_NEAR(song->Played(), 0.9, 0.03);
    EXPECT_FALSE(song->HasEnded());
    mixer->Render(0.2);
    EXPECT_TRUE(song->HasEnded());
}

TEST_F(MixerTest, ReverbContinuesAfterTheSound) {
    const auto audio = Open(MixerOutput::Samples);
    for (const uint8_t reverb : {0, 9}) {
        const Ref<Voice> beep = mixer->Play(files.TrySound("bank/beep")->File);
        beep->Reverb = reverb;
        mixer->Render(0.5);
        EXPECT_TRUE(beep->HasEnded());
        EXPECT_EQ(Loudness(*audio) > 0, reverb > 0);
    }
}

TEST_F(MixerTest, SoundsFarFromTheListenerAreQuieter) {
    const auto audio = Open(MixerOutput::Samples);
    const Ref<SceneObject> scene = New<SceneObject>(), near = New<SceneObject>(), far = New<SceneObject>();
    near->SetParent(scene.Get());
    far->SetParent(scene.Get());
    far->Place.position = {30000, 0};
    audio->Post("hum", far.Get());
    const float loud = Loudness(*audio);
    audio->SetListener(near.Get());
    const float soft = Loudness(*audio);
    EXPECT_LT(soft, loud / 2);
    audio->SetListener(far.Get());
    EXPECT_NEAR(Loudness(*audio), loud, loud / 10);
}

TEST_F(MixerTest, AMissingSoundIsFoundOnceItHasBeenDownloaded) {
    files.ExtraSoundFolder = _data + "/downloads";
    EXPECT_FALSE(files.TrySound("bell"));
    std::filesystem::create_directories(files.ExtraSoundFolder);
    std::filesystem::copy(_data + "/sounds/bank/beep.ogg", files.ExtraSoundFolder + "/bell.ogg");
    EXPECT_TRUE(files.TrySound("bell"));
}

TEST_F(MixerTest, InvalidBanksAndSoundsThrow) {
    std::ofstream(_data + "/sounds/bank/events.json") << R"({"hum": {"sound": "hum"}})";
    EXPECT_THROW(files.GetSounds("bank"), FormatException);
    EXPECT_THROW(files.GetSounds("missing"), IOException);
    const Ref<Mixer> silent = New<Mixer>(clock, MixerOutput::None);
    EXPECT_THROW(silent->Play(std::make_shared<std::vector<uint8_t>>(100)), IOException);
}

} // namespace
} // namespace Qz::Engine
