#pragma once
// Plays any number of sounds at the same time. Sounds are decoded while they play, so long music needs little more
// memory than its compressed file.
//
//     Ref<Mixer> mixer = New<Mixer>(clock, MixerOutput::Speakers);
//     Ref<Voice> music = mixer->Play(file, true);      // in a loop
//     music->FadeTo(0, 1.5);                           // fades out over 1.5 seconds, then ends
//     mixer->Update();                                 // once a frame
//     if (music->HasEnded()) …
//
//     music->IsPaused = true;
//     music->IsLooped = false;                         // ends after the current repetition
//     double left = music->Seconds() - music->Played();
//
// Without a sound card, or with MixerOutput::None, the mixer is silent, but each sound still takes its normal time. If
// the system's sound service restarts, all sounds resume at the positions that they would have reached by then.
#include "engine/audio/Reverb.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundReader.h"
#include "engine/math/Vectors.h"
#include "runtime/time/Clock.h"

#include <cmath>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace Qz::Engine {

class Voice final : public Object {
public:
    Voice(SoundFile file, bool isLooped) : IsLooped(isLooped), _file(std::move(file)), _reader(*_file) {}

    // These fields may be changed while the voice plays.
    float Volume = 1, Pitch = 1; // Pitch also changes the speed
    Vec3 Position;               // relative to the listener, in world units; ignored for stereo sounds
    bool IsPaused = false;
    bool IsLooped;
    uint8_t Reverb = 0; // number of a reverb preset (see Reverb.h); 0 for no reverb

    double Played() const { return std::fmod(_heard, Seconds()); } // seconds since the current repetition began
    double Seconds() const { return _reader.Seconds(); }

    void FadeTo(float share, double seconds); // fades to this share of the volume; at 0, the voice ends
    void Stop();
    bool HasEnded() const noexcept { return _hasEnded; }

private:
    friend class Mixer;
    static constexpr size_t cBufferCount = 4;

    void AdvanceFade(double seconds);
    double UpdateEnd();

    const SoundFile _file;
    SoundReader _reader;
    bool _isReadToEnd = false, _hasEnded = false;
    int _repetitions = 0; // number of times that the reader has restarted; the reader is ahead of playback
    float _share = 1, _wantedShare = 1;
    double _silentSeconds = 0;
    double _fadeSeconds = 0; // seconds until the fade ends
    double _heard = 0;       // seconds played, including previous repetitions
    double _unqueued = 0;    // the part of `_heard` whose buffers have been removed from the queue
    double _end = INFINITY;  // value of `_heard` at which the voice ends
    uint32_t _source = 0;    // 0 if the voice is silent
    uint8_t _reverb = 0;     // the reverb to which the source is connected
    std::vector<uint32_t> _buffers, _freeBuffers;
};

enum class MixerOutput { None, Speakers, Samples }; // Samples: the output is only available through Render

class Mixer final : public Object {
public:
    Mixer(const IClock& clock, MixerOutput output);
    ~Mixer() override;

    Ref<Voice> Play(SoundFile file, bool isLooped = false); // throws an IOException if `file` isn't a sound
    void Update();
    // Muted sounds continue silently. The sound card is closed in the meantime, because an open one keeps phones awake.
    void Mute(bool isMuted);

    static constexpr int cSampleRate = 44100;
    std::vector<float> Render(double seconds); // returns the next samples, in mono

private:
    void Connect();
    void Disconnect();
    void Reconnect();
    void KeepConnected(TimeSpan now);
    void CreateSource(Voice& voice);
    void Advance(Voice& voice, double seconds);
    void UpdateSource(Voice& voice);
    void TakeBuffersBack(Voice& voice);
    void ReadAhead(Voice& voice);
    void End(Voice& voice);
    void FreeSource(Voice& voice);
    void SendToReverb(Voice& voice);

    const IClock& _clock;
    const MixerOutput _output;
    bool _hadCardAtStart = false, _isMuted = false;
    TimeSpan _lastUpdate, _nextAttempt; // `_nextAttempt`: when to try to reconnect to the sound card
    ALCdevice_struct* _device = nullptr;
    ALCcontext_struct* _context = nullptr; // null if there is no audio output
    std::vector<Ref<Voice>> _voices;
    uint32_t _reverbs[cReverbs] = {}; // effect slots; 0 until a reverb is first used
};

} // namespace Qz::Engine
