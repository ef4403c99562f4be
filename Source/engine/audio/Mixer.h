#pragma once
// Plays sounds, many at a time. Each is read from its file while it plays, so that an hour of music needs no more
// memory than a click.
//
//     Ref<Mixer> mixer = New<Mixer>(clock, MixerOutput::Speakers);
//     Ref<Voice> music = mixer->Play(file, true);      // in a loop
//     music->FadeTo(0, 1.5);                           // fades out for 1.5 seconds, then ends
//     mixer->Update();                                 // once a frame
//     if (music->HasEnded()) …
//
//     music->IsPaused = true;
//     music->IsLooped = false;                         // ends after the current repetition
//     double left = music->Seconds() - music->Played();
//
// Without a sound card, or with MixerOutput::None, nothing is heard, but each sound ends when it would have. If the
// device's sound service restarts, all sounds continue from where they would be by then.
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

    // All of this may change while it plays.
    float Volume = 1, Pitch = 1; // pitch is speed, too
    Vec3 Position;               // relative to the listener, in units of the world; ignored for stereo sounds
    bool IsPaused = false;
    bool IsLooped;
    uint8_t Reverb = 0; // the room in which it is heard, by its number (Reverb.h); 0: none

    double Played() const { return std::fmod(_heard, Seconds()); } // seconds in the current repetition
    double Seconds() const { return _reader.Seconds(); }

    void FadeTo(float share, double seconds); // to this share of its volume; a voice that has faded to 0 ends
    void Stop();
    bool HasEnded() const noexcept { return _hasEnded; }

private:
    friend class Mixer;
    static constexpr size_t cBufferCount = 4;

    void Fade(double seconds);
    double FindEnd();

    const SoundFile _file;
    SoundReader _reader;
    bool _isRead = false, _hasEnded = false;
    int _repetitions = 0; // how often the reader, which is ahead of what is heard, has restarted
    float _share = 1, _wantedShare = 1;
    double _fadeSeconds = 0; // seconds left until the fade ends
    double _heard = 0;       // seconds in all repetitions
    double _unqueued = 0;    // the seconds of `_heard` that have left the buffers
    double _end = INFINITY;  // the value of `_heard` at which it will end
    uint32_t _source = 0;    // 0 if it isn't heard
    uint8_t _reverb = 0;     // the room to which the source sends
    std::vector<uint32_t> _buffers, _freeBuffers;
};

enum class MixerOutput { None, Speakers, Samples }; // Samples: only for Render

class Mixer final : public Object {
public:
    Mixer(const IClock& clock, MixerOutput output);
    ~Mixer() override;

    Ref<Voice> Play(SoundFile file, bool isLooped = false); // IOException if it isn't a sound
    void Update();
    void Mute(bool isMuted); // everything continues, but nothing is heard
    void Reconnect();        // to the sound card; Update does this when it is needed

    static constexpr int cSampleRate = 44100;
    std::vector<float> Render(double seconds); // what is heard next, in one channel

private:
    void Connect();
    void Disconnect();
    void KeepConnected(TimeSpan now);
    void Begin(Voice& voice);
    void Advance(Voice& voice, double seconds);
    void Feed(Voice& voice);
    void TakeBuffersBack(Voice& voice);
    void ReadAhead(Voice& voice);
    void End(Voice& voice);
    void FreeSource(Voice& voice);
    void SendToReverb(Voice& voice);

    const IClock& _clock;
    const MixerOutput _output;
    bool _hadCard = false, _isMuted = false;
    TimeSpan _lastUpdate, _nextAttempt; // `_nextAttempt`: when to try the sound card again
    ALCdevice_struct* _device = nullptr;
    ALCcontext_struct* _context = nullptr; // null if nothing is heard
    std::vector<Ref<Voice>> _voices;
    uint32_t _reverbs[cReverbs] = {}; // 0: not made yet
};

} // namespace Qz::Engine
