#pragma once
// A helicopter whose sound only plays while the helicopter is flying and visible, and the camera is at its building.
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
    Handle<SceneObject> _helicopterAudioObj; // source of the sound; null: the helicopter's own object

    void SetSoundsEnabled(bool isEnabled);
    void TakeOff() { _isLanded = false; }
    void Approach() {} // doesn't affect the sound
    void Land() { _isLanded = true; }
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false), UpdateSound(); }
    bool IsOnScreen() const;

    void Enabled() override { UpdateSound(); }
    void LateUpdate() override { UpdateSound(); }
    void Disabled() override { UpdateSound(); }

private:
    void SetVisible(bool isVisible) const;
    void UpdateSound();

    bool _isLanded = false, _areSoundsEnabled = false, _isHeard = false;
    Ref<QzAudioManager> _audio;
};

} // namespace Brackwen::Client
