#pragma once
// Components that play sounds, so that the objects of a scene need no code for them.
//
//     {"type": "AudioEventPoster", "AudioEvent": "Play_ui_fanfare", "PostOnCreate": true, "Delay": 0.5}
//     {"type": "PostSoundEvent", "EventWhenEnabled": "Play_fountain", "StopEnableSoundWhenDisabled": true}
//     {"type": "AudioListenerCoordinator"}                               // the sounds of objects are heard from here
//     {"type": "AudioAnimationEvents", "audioPlaybackPoint": "Door"}      // clips call PlayAudio2D, PlayAudioAtPoint
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class QzAudioManager;

class AudioEventPoster final : public Component {
public:
    static void Describe(DescriptionOf<AudioEventPoster>& type);

    std::string AudioEvent;
    bool PostOnCreate = false;
    float Delay = 0; // seconds; the sound plays even if the game is paused, or the object destroyed

    void PostEvent();
    void Created() override;

private:
    Ref<QzAudioManager> _audio;
};

class PostSoundEvent final : public Component {
public:
    static void Describe(DescriptionOf<PostSoundEvent>& type);

    std::string EventWhenStarted, EventWhenDestroyed, EventWhenEnabled, EventWhenDisabled; // empty: none
    bool StopStartSoundWhenDestroyed = false, StopEnableSoundWhenDisabled = false;

    uint32_t PostEvent(const std::string& name); // 0 for an empty name
    void Enabled() override { _enableSound = PostEvent(EventWhenEnabled); }
    void Start() override { _startSound = PostEvent(EventWhenStarted); }
    void Disabled() override;
    void Destroyed() override;

private:
    Ref<QzAudioManager> _audio;
    uint32_t _startSound = 0, _enableSound = 0; // playing ids, as PostEvent returns them
};

// If several are enabled, the newest one listens.
class AudioListenerCoordinator final : public Component {
public:
    static void Describe(DescriptionOf<AudioListenerCoordinator>& type);
    void Enabled() override;
    void Disabled() override;

private:
    Ref<QzAudioManager> _audio;
};

class AudioAnimationEvents final : public Component {
public:
    static void Describe(DescriptionOf<AudioAnimationEvents>& type);

    Handle<SceneObject> audioPlaybackPoint;

    void PlayAudio2D(const std::string& name);
    void PlayAudioAtPoint(const std::string& name);

private:
    Ref<QzAudioManager> _audio;
};

} // namespace Brackwen::Client
