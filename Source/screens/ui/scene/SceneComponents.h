#pragma once
// Small helpers for cameras, timelines and animators.
//
//     {"type": "TimelinePlayer", …}, {"type": "PlayableDirectorReporter"}      // "director_played", "director_stopped"
//     {"type": "Animator", "_controller": "Fans/Fan"}, {"type": "RandomTrigger", "stateName": "Idle"}
#include "engine/animation/Animator.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/render/Camera.h"
#include "engine/space/Surroundings.h"
#include "screens/EngineNames.h"

#include <random>

namespace Brackwen::Client {

class UIActionRegistry;

// Triggers an action when the timeline on its object begins, and one when it ends. The TimelinePlayer is the parameter.
class PlayableDirectorReporter final : public Component {
public:
    static void Describe(DescriptionOf<PlayableDirectorReporter>& type);
    void Created() override;

private:
    void OnPlayed(const Ref<TimelinePlayer>& player);
    void OnStopped(const Ref<TimelinePlayer>& player);

    Ref<UIActionRegistry> _actionRegistry;
};

// Keeps all looping timelines that have this component in step, no matter when each of them appeared.
class PlayableDirectorSync final : public Component {
public:
    static void Describe(DescriptionOf<PlayableDirectorSync>& type);
    bool _ignoreTimescale = false; // for timelines that continue while the game is paused
    void Enabled() override;
};

// Sets a trigger now and then when the animator enters a state, for instance to let people fidget.
class RandomTrigger final : public Component {
public:
    static void Describe(DescriptionOf<RandomTrigger>& type);
    std::string stateName; // empty: any state
    std::string triggerName = "Fidget";
    float fidgetChance = 0.25f;

    void Created() override;

private:
    void OnStateEntered(const Ref<Animator>& animator);

    std::minstd_rand _random{std::random_device()()};
};

// Makes the camera on its object show the same view as `cameraToClone`.
class CameraClone final : public Component {
public:
    static void Describe(DescriptionOf<CameraClone>& type);
    Handle<Camera> cameraToClone;
    void LateUpdate() override;
};

// Fades the world that cameras see, or lays fog over its ground, while it is enabled.
class EnvironmentControl final : public Component {
public:
    static void Describe(DescriptionOf<EnvironmentControl>& type);
    bool setWorldFade = false;
    Color worldFadeColor;
    float worldFadeAmount = 0;
    bool setHeightFog = false;
    Color heightFogColor;
    float heightFogMin = 0, heightFogMax = 1, heightFogAmount = 0;

    void Enabled() override;
    void Disabled() override;
    void FieldsChanged() override; // an animation may change them

private:
    void Apply();

    std::optional<Surroundings> _before;
};

// Makes the camera on its object see at least `_size` at `_distance`, whatever the shape of the screen.
//
//     {"type": "Camera"}, {"type": "CameraFit", "_size": [720, 1280], "_distance": 2400}
class CameraFit final : public Component {
public:
    static void Describe(DescriptionOf<CameraFit>& type);
    Vec2 _size{720, 1280};
    float _distance = 1000;

    void Enabled() override { Fit(); }
    void LateUpdate() override { Fit(); }

private:
    void Fit();
};

} // namespace Brackwen::Client
