#include "screens/audio/SceneAudio.h"

#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

void AudioEventPoster::Describe(DescriptionOf<AudioEventPoster>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("AudioEvent", &AudioEventPoster::AudioEvent);
    type.Field("PostOnCreate", &AudioEventPoster::PostOnCreate);
    type.Field("Delay", &AudioEventPoster::Delay);
    type.Injects(&AudioEventPoster::_audio);
    type.Method("PostEvent", &AudioEventPoster::PostEvent);
}

void AudioEventPoster::Created() {
    if (PostOnCreate) PostEvent();
}

void AudioEventPoster::PostEvent() {
    if (Delay <= 0) {
        _audio->PostEvent(AudioEvent);
        return;
    }
    GetWorld().Animations.Start({.seconds = Delay,
                                 .isUnscaled = true,
                                 .step = [](float) {},
                                 .done = [audio = _audio, event = AudioEvent] { audio->PostEvent(event); }});
}

void PostSoundEvent::Describe(DescriptionOf<PostSoundEvent>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("EventWhenStarted", &PostSoundEvent::EventWhenStarted);
    type.Field("StopStartSoundWhenDestroyed", &PostSoundEvent::StopStartSoundWhenDestroyed);
    type.Field("EventWhenDestroyed", &PostSoundEvent::EventWhenDestroyed);
    type.Field("EventWhenEnabled", &PostSoundEvent::EventWhenEnabled);
    type.Field("StopEnableSoundWhenDisabled", &PostSoundEvent::StopEnableSoundWhenDisabled);
    type.Field("EventWhenDisabled", &PostSoundEvent::EventWhenDisabled);
    type.Injects(&PostSoundEvent::_audio);
    type.Method("PostEvent", &PostSoundEvent::PostEvent, {"name"});
}

uint32_t PostSoundEvent::PostEvent(const std::string& name) { return name.empty() ? 0 : _audio->PostEvent(name); }

void PostSoundEvent::Disabled() {
    PostEvent(EventWhenDisabled);
    if (StopEnableSoundWhenDisabled) _audio->StopPlayingID(std::exchange(_enableSound, 0));
}

void PostSoundEvent::Destroyed() {
    PostEvent(EventWhenDestroyed);
    if (StopStartSoundWhenDestroyed) _audio->StopPlayingID(std::exchange(_startSound, 0));
}

void AudioListenerCoordinator::Describe(DescriptionOf<AudioListenerCoordinator>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&AudioListenerCoordinator::_audio);
}
void AudioListenerCoordinator::Enabled() { _audio->AddListener(Owner()); }
void AudioListenerCoordinator::Disabled() { _audio->RemoveListener(Owner()); }

void AudioAnimationEvents::Describe(DescriptionOf<AudioAnimationEvents>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("audioPlaybackPoint", &AudioAnimationEvents::audioPlaybackPoint);
    type.Injects(&AudioAnimationEvents::_audio);
    type.Method("PlayAudio2D", &AudioAnimationEvents::PlayAudio2D, {"name"});
    type.Method("PlayAudioAtPoint", &AudioAnimationEvents::PlayAudioAtPoint, {"name"});
}

void AudioAnimationEvents::PlayAudio2D(const std::string& name) { _audio->PostEvent(name); }
void AudioAnimationEvents::PlayAudioAtPoint(const std::string& name) {
    _audio->PostEvent(name, audioPlaybackPoint.Get());
}

} // namespace Brackwen::Client
