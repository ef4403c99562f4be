#pragma once
// Small helper components for cameras, timelines and animators.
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

// Triggers "director_played" when the timeline on its object starts, and "director_stopped" when it stops. The
// parameter is the TimelinePlayer.
class PlayableDirectorReporter final : public Component {
public:
    static void Describe(DescriptionOf<PlayableDirectorReporter>& type);
    void Created() override;

private:
    void OnPlayed(const Ref<TimelinePlayer>& player);
    void OnStopped(const Ref<TimelinePlayer>& player);

    Ref<UIActionRegistry> _actionRegistry;
};

// Keeps all looping timelines that have this component in sync, regardless of when each of them appeared.
class PlayableDirectorSync final : public Component {
public:
    static void Describe(DescriptionOf<PlayableDirectorSync>& type);
    bool _ignoreTimescale = false; // true: for timelines that continue while the game is paused
    void Enabled() override;
};

// Randomly sets a trigger when the animator enters a state, for example to make people fidget.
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

// Applies a colour fade or height fog to the world while it is enabled.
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
    void FieldsChanged() override; // animations may change the fields

private:
    void Apply();

    std::optional<Surroundings> _before;
};

// Adjusts the field of view of the camera on its object so that at least `_size` is visible at `_distance`, whatever
// the aspect ratio of the screen.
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
