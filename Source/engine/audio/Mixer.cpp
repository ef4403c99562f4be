#include "engine/audio/Mixer.h"

#include "core/logging/QzLogger.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace Qz::Engine {

// Each voice has four buffers of this length, so music continues even if a frame takes two seconds.
static constexpr double cBufferSeconds = 0.5;
// Up to this distance (a few screens), all sounds have their full volume. Only their direction differs.
static constexpr float cFullVolumeDistance = 3000;
static constexpr double cFadeOutSeconds = 0.02; // avoids the click of an abrupt end
// How long a voice stays silent before it ends. Sound cards apply a new volume with a delay, so a voice that ended
// earlier would be cut off with a click.
static constexpr double cSilenceBeforeEnd = 0.05;
static constexpr TimeSpan cReconnectInterval = TimeSpan::FromSeconds(1);

void Voice::Stop() { FadeTo(0, cFadeOutSeconds); }

void Voice::FadeTo(float share, double seconds) {
    _wantedShare = share;
    _fadeSeconds = seconds;
}

void Voice::AdvanceFade(double seconds) {
    const double done = _fadeSeconds > seconds ? seconds / _fadeSeconds : 1;
    _share += (_wantedShare - _share) * static_cast<float>(done);
    _fadeSeconds = std::max(_fadeSeconds - seconds, 0.0);
}

// Returns the time at which the voice ends. A voice that is no longer looped ends after the current repetition.
double Voice::UpdateEnd() {
    const double repetition = std::max(Seconds(), 0.001);
    if (IsLooped)
        _end = INFINITY;
    else if (_end == INFINITY)
        _end = (std::floor(_heard / repetition) + 1) * repetition;
    return _end;
}

Mixer::Mixer(const IClock& clock, MixerOutput output) : _clock(clock), _output(output), _lastUpdate(clock.Elapsed()) {
    if (output == MixerOutput::None) return;
    Connect();
    _hadCardAtStart = _context;
    if (!_context) Core::QzLogger::LogWarning("Mixer", "There is no sound card: the game stays silent.");
}

Mixer::~Mixer() {
    Disconnect();
    for (const Ref<Voice>& voice : _voices) End(*voice);
}

void Mixer::Connect() {
    static constexpr ALCint cSamples[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_MONO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, cSampleRate, 0};
    const bool isRendered = _output == MixerOutput::Samples;
    _device = isRendered ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
    if (_device) _context = alcCreateContext(_device, isRendered ? cSamples : nullptr);
}

void Mixer::Disconnect() {
    if (_context) alcMakeContextCurrent(_context);
    for (const Ref<Voice>& voice : _voices) FreeSource(*voice);
    for (uint32_t& reverb : _reverbs)
        if (const uint32_t slot = std::exchange(reverb, 0)) alDeleteAuxiliaryEffectSlots(1, &slot);
    alcMakeContextCurrent(nullptr);
    if (_context) alcDestroyContext(std::exchange(_context, nullptr));
    if (_device) alcCloseDevice(std::exchange(_device, nullptr));
}

void Mixer::Reconnect() {
    Disconnect();
    Connect();
    if (!_context) return;
    for (const Ref<Voice>& voice : _voices) CreateSource(*voice);
}

// Reconnects if the sound card was lost. Otherwise, sounds on the lost device would end far too early.
void Mixer::KeepConnected(TimeSpan now) {
    if (_output != MixerOutput::Speakers || !_hadCardAtStart || _isMuted || now < _nextAttempt) return;
    ALCint isConnected = ALC_FALSE;
    if (_device) alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
    if (isConnected) return;
    _nextAttempt = now + cReconnectInterval;
    Reconnect();
}

Ref<Voice> Mixer::Play(SoundFile file, bool isLooped) {
    const Ref<Voice> voice = New<Voice>(std::move(file), isLooped);
    if (_context) CreateSource(*voice);
    _voices.push_back(voice);
    return voice;
}

// If the sound card has no free source, the voice stays silent.
void Mixer::CreateSource(Voice& voice) {
    alcMakeContextCurrent(_context);
    alGetError();
    alGenSources(1, &voice._source);
    if (alGetError() != AL_NO_ERROR) {
        voice._source = 0;
        return;
    }
    voice._buffers.resize(Voice::cBufferCount);
    alGenBuffers(Voice::cBufferCount, voice._buffers.data());
    voice._freeBuffers = voice._buffers;
    voice._reverb = 0;
    if (voice._heard > 0) { // resumes at the position that was reached on the previous device
        voice._unqueued = voice._heard;
        voice._repetitions = static_cast<int>(voice._heard / voice.Seconds());
        voice._reader.GoTo(voice.Played());
        voice._isReadToEnd = false;
    }
    alSourcei(voice._source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(voice._source, AL_REFERENCE_DISTANCE, cFullVolumeDistance);
}

void Mixer::Update() {
    const TimeSpan now = _clock.Elapsed();
    KeepConnected(now);
    if (_context) alcMakeContextCurrent(_context);
    const double seconds = (now - std::exchange(_lastUpdate, now)).TotalSeconds();
    for (const Ref<Voice>& voice : _voices) Advance(*voice, seconds);
    std::erase_if(_voices, [](const Ref<Voice>& voice) { return voice->HasEnded(); });
}

void Mixer::Mute(bool isMuted) {
    if (!_hadCardAtStart || isMuted == _isMuted) return;
    _isMuted = isMuted;
    if (isMuted)
        Disconnect();
    else
        Reconnect();
}

void Mixer::Advance(Voice& voice, double seconds) {
    if (voice._wantedShare == 0 && voice._share == 0) voice._silentSeconds += seconds;
    if (voice._silentSeconds >= cSilenceBeforeEnd) return End(voice);
    voice.AdvanceFade(seconds);
    if (voice._source) return UpdateSource(voice);
    const double end = voice.UpdateEnd();
    if (!voice.IsPaused) voice._heard += seconds * voice.Pitch;
    if (voice._heard >= end) End(voice);
}

void Mixer::UpdateSource(Voice& voice) {
    const ALuint source = voice._source;
    TakeBuffersBack(voice);
    const double end = voice.UpdateEnd();
    ReadAhead(voice);
    const bool isReadBeyondEnd = voice._repetitions * voice.Seconds() > end - 0.001;
    if (isReadBeyondEnd && voice._heard > end - cFadeOutSeconds && voice._wantedShare > 0) voice.Stop();

    alSourcef(source, AL_GAIN, voice.Volume * voice._share);
    alSourcef(source, AL_PITCH, voice.Pitch);
    alSource3f(source, AL_POSITION, voice.Position.x, voice.Position.y, -voice.Position.z);
    if (voice.Reverb != voice._reverb) SendToReverb(voice);
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (voice.IsPaused) return state == AL_PLAYING ? alSourcePause(source) : void();
    if (state == AL_PLAYING) return;
    if (voice._freeBuffers.size() == Voice::cBufferCount) return End(voice);
    alSourcePlay(source); // starts the voice, or resumes it after a pause or a buffer underrun
}

void Mixer::TakeBuffersBack(Voice& voice) {
    ALint played = 0;
    alGetSourcei(voice._source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALint bytes = 0;
        alSourceUnqueueBuffers(voice._source, 1, &voice._freeBuffers.emplace_back());
        alGetBufferi(voice._freeBuffers.back(), AL_SIZE, &bytes);
        voice._unqueued += bytes / 2.0 / voice._reader.Channels() / voice._reader.Rate();
    }
    float offset = 0;
    alGetSourcef(voice._source, AL_SEC_OFFSET, &offset);
    voice._heard = voice._unqueued + static_cast<double>(offset);
}

// Fills at most one buffer per frame, because decoding takes time.
void Mixer::ReadAhead(Voice& voice) {
    SoundReader& reader = voice._reader;
    const auto restartReader = [&] {
        reader.GoTo(0);
        voice._isReadToEnd = false;
        ++voice._repetitions;
    };
    if (voice._isReadToEnd && voice.IsLooped) restartReader();
    if (voice._isReadToEnd || voice._freeBuffers.empty()) return;
    const auto frameCount = static_cast<size_t>(cBufferSeconds * reader.Rate());
    const std::span<const int16_t> samples = reader.Read(frameCount);
    if (!samples.empty()) {
        const ALuint buffer = voice._freeBuffers.back();
        voice._freeBuffers.pop_back();
        alBufferData(buffer, reader.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                     static_cast<ALsizei>(samples.size_bytes()), reader.Rate());
        alSourceQueueBuffers(voice._source, 1, &buffer);
    }
    voice._isReadToEnd = samples.size() < frameCount * static_cast<size_t>(reader.Channels());
    if (voice._isReadToEnd && voice.IsLooped) restartReader();
}

void Mixer::SendToReverb(Voice& voice) {
    voice._reverb = voice.Reverb;
    ALuint slot = AL_EFFECTSLOT_NULL;
    if (voice.Reverb > 0 && voice.Reverb <= cReverbs) {
        uint32_t& reverb = _reverbs[voice.Reverb - 1];
        if (!reverb) reverb = MakeReverb(voice.Reverb);
        slot = reverb;
    }
    alSource3i(voice._source, AL_AUXILIARY_SEND_FILTER, static_cast<ALint>(slot), 0, AL_FILTER_NULL);
}

void Mixer::End(Voice& voice) {
    voice._hasEnded = true;
    FreeSource(voice);
}

void Mixer::FreeSource(Voice& voice) {
    if (!voice._source) return;
    alDeleteSources(1, &voice._source);
    alDeleteBuffers(Voice::cBufferCount, voice._buffers.data());
    voice._source = 0;
}

std::vector<float> Mixer::Render(double seconds) {
    std::vector<float> samples(static_cast<size_t>(seconds * cSampleRate));
    constexpr size_t cStep = cSampleRate / 100;
    for (size_t done = 0; done < samples.size(); done += cStep) {
        Update();
        alcRenderSamplesSOFT(_device, &samples[done], static_cast<ALCsizei>(std::min(cStep, samples.size() - done)));
    }
    return samples;
}

} // namespace Qz::Engine
