#pragma once
// Components that play sounds, so that templates need no code for them.
//
//     {"type": "AudioEventPoster", "AudioEvent": "Play_ui_fanfare", "PostOnCreate": true, "Delay": 0.5}
//     {"type": "PostSoundEvent", "EventWhenEnabled": "Play_fountain", "StopEnableSoundWhenDisabled": true}
//     {"type": "AudioListenerCoordinator"}                              // sounds are heard from this object's position
//     {"type": "AudioAnimationEvents", "audioPlaybackPoint": "Door"}    // clips call PlayAudio2D, PlayAudioAtPoint
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class QzAudioManager;

class AudioEventPoster final : public Component {
public:
    static void Describe(DescriptionOf<AudioEventPoster>& type);

    std::string AudioEvent;
    bool PostOnCreate = false;
    float Delay = 0; // seconds; the sound plays even if the game is paused or the object is destroyed

    void PostEvent();
    void Created() override;

private:
    Ref<QzAudioManager> _audio;
};

class PostSoundEvent final : public Component {
public:
    static void Describe(DescriptionOf<PostSoundEvent>& type);

    std::string EventWhenStarted, EventWhenDestroyed, EventWhenEnabled, EventWhenDisabled; // empty: no sound
    bool StopStartSoundWhenDestroyed = false, StopEnableSoundWhenDisabled = false;

    uint32_t PostEvent(const std::string& name); // returns 0 if the name is empty
    void Enabled() override { _enableSound = PostEvent(EventWhenEnabled); }
    void Start() override { _startSound = PostEvent(EventWhenStarted); }
    void Disabled() override;
    void Destroyed() override;

private:
    Ref<QzAudioManager> _audio;
    uint32_t _startSound = 0, _enableSound = 0; // playing ids that PostEvent returned
};

// Lets the player hear sounds from the position of its object. If several are enabled, the newest one is used.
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
