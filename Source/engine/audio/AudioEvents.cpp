#include "engine/audio/AudioEvents.h"

#include "core/logging/QzLogger.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundBank.h"

namespace Qz::Engine {

// The minimum time between two plays of the same sound. Simultaneous sounds would be too loud, and a sound in every
// frame, such as for a counter that rolls up, would turn into a hum.
static constexpr double cMinSecondsApart = 0.08;

bool AudioEvents::HasBank(const std::string& name) const { return !_files || _files->HasSounds(name); }

void AudioEvents::LoadBank(const std::string& name) {
    if (_files) _banks[name] = _files->GetSounds(name);
}

Task<> AudioEvents::LoadBankAsync(std::string name) {
    if (_files) _banks[name] = co_await _files->LoadSounds(name);
}

Ref<const SoundBank> AudioEvents::FindBank(const std::string& event) const {
    for (const auto& [name, bank] : _banks)
        if (bank->FindEvent(event)) return bank;
    return nullptr;
}

bool AudioEvents::Playing::FollowsSwitch() const { return event && !event->group.empty(); }

uint32_t AudioEvents::Post(const std::string& event, const SceneObject* source, Ended ended) {
    if (!HasEvent(event)) return 0;
    if (++_lastId == 0) ++_lastId;
    const uint32_t id = _lastId;
    Playing playing{.id = id, .ended = std::move(ended), .name = event, .source = WeakTo(source)};
    if (_mixer) StartEvent(playing);
    const bool isOngoing = playing.voice || playing.FollowsSwitch();
    _playing.push_back(std::move(playing));
    if (!isOngoing) Stop(id);
    return id;
}

void AudioEvents::StartEvent(Playing& playing) {
    playing.bank = FindBank(playing.name);
    playing.event = playing.bank->FindEvent(playing.name);
    const SoundEvent& event = *playing.event;
    for (const auto& [group, state] : event.sets) SetSwitch(group, state);
    for (const std::string& name : event.stops) StopEvent(name, event.fade);
    if (event.isLooped) StopEvent(playing.name, event.fade); // otherwise, both loops would play forever
    if (playing.FollowsSwitch())
        FollowSwitch(playing);
    else if (!event.sounds.empty() && (event.isLooped || !HasJustBegun(event)))
        Play(playing, event.sounds[playing.id % event.sounds.size()]);
}

bool AudioEvents::HasJustBegun(const SoundEvent& event) const {
    return std::ranges::any_of(_playing, [&](const Playing& other) {
        return other.voice && other.event->sounds == event.sounds && other.age < cMinSecondsApart;
    });
}

void AudioEvents::Play(Playing& playing, const std::string& sound) {
    const SoundFile file = playing.bank->FindSound(sound);
    try {
        if (!file) throw IOException("There is no such file.");
        playing.voice = _mixer->Play(file, playing.event->isLooped);
        UpdateVoice(playing);
    } catch (const Exception& e) {
        Core::QzLogger::LogError("AudioEvents", "{0} can't play {1}: {2}", playing.name, sound, e.Message());
    }
}

void AudioEvents::FollowSwitch(Playing& playing) {
    const SoundEvent& event = *playing.event;
    const auto state =
        std::ranges::find(event.byState, GetSwitch(event.group, playing.source.Lock().Get()), &SoundEvent::Pair::key);
    const std::string sound = state == event.byState.end() ? "" : state->value;
    if (sound == playing.stateSound) return;
    playing.stateSound = sound;
    if (const Ref<Voice> before = std::exchange(playing.voice, nullptr)) before->FadeTo(0, event.fade);
    if (!sound.empty()) Play(playing, sound);
}

void AudioEvents::UpdateVoice(Playing& playing) {
    const Ref<const SceneObject> source = playing.source.Lock(), listener = _listener.Lock();
    const Value volume = Get(playing.event->volumeParameter, source.Get());
    playing.voice->Volume = playing.event->volume * playing.volume * (volume.Is<float>() ? volume.As<float>() : 1);
    playing.voice->Pitch = playing.pitch;
    if (source && listener) playing.voice->Position = source->WorldPosition() - listener->WorldPosition();
}

void AudioEvents::Update(double seconds) {
    MoveParameters(seconds);
    if (!_mixer) return;
    std::vector<uint32_t> ended;
    for (Playing& playing : _playing) {
        playing.age += seconds;
        if (playing.FollowsSwitch()) FollowSwitch(playing);
        if (playing.voice) UpdateVoice(playing);
    }
    _mixer->Update();
    for (const Playing& playing : _playing)
        if (!playing.FollowsSwitch() && playing.voice->HasEnded()) ended.push_back(playing.id);
    for (const uint32_t id : ended) Stop(id);
}

void AudioEvents::Stop(uint32_t playing, double fadeSeconds) {
    const auto found = std::ranges::find(_playing, playing, &Playing::id);
    if (found == _playing.end()) return;
    if (found->voice) {
        if (fadeSeconds > 0)
            found->voice->FadeTo(0, fadeSeconds);
        else
            found->voice->Stop();
    }
    if (found->ended) _mainThread.Post([ended = std::move(found->ended), playing] { ended(playing); });
    _playing.erase(found);
}

void AudioEvents::StopEvent(const std::string& event, double fadeSeconds) {
    for (size_t i = _playing.size(); i-- > 0;)
        if (_playing[i].name == event) Stop(_playing[i].id, fadeSeconds);
}

void AudioEvents::StopAll() {
    while (!_playing.empty()) Stop(_playing.front().id);
}

void AudioEvents::SetParameter(const std::string& name, float value, const SceneObject* source) {
    GlideParameter(name, value, 0, source);
}
void AudioEvents::GlideParameter(const std::string& name, float value, double seconds, const SceneObject* source) {
    const WeakRef<const SceneObject> object = WeakTo(source);
    std::erase_if(_glides, [&](const Glide& glide) { return glide.name == name && glide.source == object; });
    if (seconds > 0)
        _glides.push_back({name, object, value, seconds});
    else
        Set(name, value, source);
}
void AudioEvents::MoveParameters(double seconds) {
    for (Glide& glide : _glides) {
        const Ref<const SceneObject> source = glide.source.Lock();
        const double share = std::min(seconds / glide.secondsLeft, 1.0);
        const float before = GetParameter(glide.name, source.Get());
        if (source || glide.source.IsEmpty())
            Set(glide.name, before + (glide.value - before) * static_cast<float>(share), source.Get());
        glide.secondsLeft -= seconds;
    }
    std::erase_if(_glides, [](const Glide& glide) { return glide.secondsLeft <= 0; });
}
void AudioEvents::SetParameterOf(uint32_t playing, const std::string& name, float value) {
    const auto found = std::ranges::find(_playing, playing, &Playing::id);
    if (found == _playing.end()) return;
    if (name == "PerSoundVolume") found->volume = value;
    if (name == "PerSoundPitch") found->pitch = value;
}
float AudioEvents::GetParameter(const std::string& name, const SceneObject* source) const {
    const Value value = Get(name, source);
    return value.Is<float>() ? value.As<float>() : 0;
}
void AudioEvents::SetSwitch(const std::string& group, const std::string& value, const SceneObject* source) {
    Set(group, value, source);
}
std::string AudioEvents::GetSwitch(const std::string& group, const SceneObject* source) const {
    const Value value = Get(group, source);
    return value.Is<std::string>() ? value.As<std::string>() : std::string();
}

void AudioEvents::Set(const std::string& name, Value value, const SceneObject* source) {
    const WeakRef<const SceneObject> object = WeakTo(source);
    std::erase_if(_settings, [&](const Setting& setting) {
        return (setting.name == name && setting.source == object) ||
               (!setting.source.IsEmpty() && !setting.source.IsAlive());
    });
    _settings.push_back({name, object, std::move(value)});
}

Value AudioEvents::Get(const std::string& name, const SceneObject* source) const {
    for (const WeakRef<const SceneObject>& object : {WeakTo(source), WeakRef<const SceneObject>()})
        for (const Setting& setting : _settings)
            if (setting.name == name && setting.source == object) return setting.value;
    return {};
}

} // namespace Qz::Engine
