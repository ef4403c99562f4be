#pragma once
// TimelineActions provides methods that timelines can call at given times. ScreenFade covers the whole screen with a
// colour that timelines can animate.
//
//     {"type": "TimelinePlayer", "_timeline": "Map/Flight"}, {"type": "TimelineActions"}, {"type": "ScreenFade"}
//
//     "calls": [[0.4, "PlayUISound", ["Play_ui_xp_whoosh", 1, 1.2]],
//               [1.5, "JumpTo", [0.5, 2]],                       // plays 0.5 to 1.5 three times
//               [2, "ShakeCamera", [0.8, 0.03, 0.5]]]            // seconds, units, degrees
//     "fields": [{"target": ":ScreenFade", "field": "Fade", "keys": [[0, "#00000000"], [0.3, "#000000"]]}]
//
// To show or hide an object, a timeline animates its field "active". To control characters and their animators, a
// timeline calls methods of AnimationEventReceiver and Animator.
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class UIActionRegistry;
class QzAudioManager;

class TimelineActions final : public Component {
public:
    static void Describe(DescriptionOf<TimelineActions>& type);

    void PlayUISound(const std::string& name, float volume, float pitch);
    void JumpTo(float seconds, int32_t times); // jumps `times` times, then plays on; -1: always jumps
    // In timelines, trailing arguments are optional.
    void ShakeCamera(float seconds, float position, float rotation, bool fadesOut, int32_t positionVibrato,
                     int32_t rotationVibrato);

    void Created() override;

private:
    struct Jump {
        float from, to;
        int32_t count;
    };
    void ClearJumps(const Ref<TimelinePlayer>&) { _jumps.clear(); }

    std::vector<Jump> _jumps; // jumps that aren't finished yet
    Ref<QzAudioManager> _audio;
    Ref<UIActionRegistry> _actionRegistry;
};

class ScreenFade final : public Component {
public:
    static constexpr int32_t CANVAS_ORDER = 500;
    static void Describe(DescriptionOf<ScreenFade>& type);
    Color Fade{0, 0, 0, 0};

    void LateUpdate() override;
    void Disabled() override;

private:
    Handle<SceneObject> _cover; // null while `Fade` is transparent
};

} // namespace Brackwen::Client
