#pragma once
// A helicopter that is heard while it flies where the player sees it, and the camera stands before its building.
//
//     {"type": "Helicopter"}                       // an animation of its object calls TakeOff, Approach, Land, Show …
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class QzAudioManager;

class Helicopter final : public Component {
public:
    static void Describe(DescriptionOf<Helicopter>& type);

    std::string _helicopterStartAudioEvent = "Play_ambience_helicopter";
    std::string _helicopterStopAudioEvent = "Stop_ambience_helicopter";
    Handle<SceneObject> _helicopterAudioObj; // from where it sounds; none: its own object

    void SetSoundsEnabled(bool isEnabled);
    void TakeOff() { _isLanded = false; }
    void Approach() {} // is heard as before
    void Land() { _isLanded = true; }
    void Show() { SetSeen(true); }
    void Hide() { SetSeen(false); }
    bool IsOnScreen() const;

    void Enabled() override { UpdateSound(); }
    void LateUpdate() override { UpdateSound(); }
    void Disabled() override { UpdateSound(); }

private:
    void SetSeen(bool isSeen) const;
    void UpdateSound();

    bool _isLanded = false, _areSoundsEnabled = false, _isHeard = false;
    Ref<QzAudioManager> _audio;
};

} // namespace Brackwen::Client
