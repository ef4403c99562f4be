#pragma once
// Lets sounds be heard, many at a time. Each is read from its file while it plays, so that an hour of music needs no
// more memory than a click.
//
//     Ref<Mixer> mixer = New<Mixer>(clock, MixerOutput::Speakers);
//     Ref<Voice> music = mixer->Play(file, true);      // again and again
//     music->FadeTo(0, 1.5);                           // in a second and a half it ends
//     mixer->Update();                                 // once a frame
//     if (music->HasEnded()) …
//
// Where there is no sound card, or none is wanted, nothing is heard, and each sound ends when it would have.
#include "engine/audio/SoundReader.h"
#include "engine/math/Vectors.h"
#include "runtime/objects/Ref.h"
#include "runtime/time/Clock.h"

#include <memory>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace Qz::Engine {

using SoundFile = std::shared_ptr<const std::vector<uint8_t>>; // as it lies on the disk

class Voice final : public Object {
public:
    Voice(SoundFile file, bool isLooped) : _file(std::move(file)), _reader(*_file), _isLooped(isLooped) {}

    float Volume = 1, Pitch = 1; // pitch is speed, too
    Vec3 Position;               // as seen from who listens, in units of the world; sounds in stereo have none

    void FadeTo(float share, double seconds); // of its volume; a voice that has faded to 0 ends
    void Stop() { FadeTo(0, 0.02); }          // at once would crack
    bool HasEnded() const noexcept { return _hasEnded; }

private:
    friend class Mixer;
    static constexpr size_t cBufferCount = 4;

    void Fade(double seconds);

    const SoundFile _file;
    SoundReader _reader;
    const bool _isLooped;
    bool _isRead = false, _hasEnded = false;
    float _share = 1, _wantedShare = 1;
    double _fadeSeconds = 0; // that are left
    double _played = 0;      // seconds, of a voice that nobody hears
    uint32_t _source = 0;    // 0 if nobody hears it
    std::vector<uint32_t> _buffers, _freeBuffers;
};

enum class MixerOutput { None, Speakers, Samples }; // samples are for who asks for them: Render

class Mixer final : public Object {
public:
    Mixer(const IClock& clock, MixerOutput output);
    ~Mixer() override;

    Ref<Voice> Play(SoundFile file, bool isLooped = false); // IOException if it is no sound
    void Update();

    static constexpr int SampleRate = 44100;
    std::vector<float> Render(double seconds); // what is heard next, in one channel

private:
    void Begin(Voice& voice);
    void Advance(Voice& voice, double seconds);
    void Feed(Voice& voice);
    void End(Voice& voice);

    const IClock& _clock;
    TimeSpan _lastUpdate;
    ALCdevice_struct* _device = nullptr;
    ALCcontext_struct* _context = nullptr; // null if nothing is heard
    std::vector<Ref<Voice>> _voices;
};

} // namespace Qz::Engine
