#pragma once
// A helicopter that is heard only while it flies in the player's sight, and the camera is at its building.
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
    Handle<SceneObject> _helicopterAudioObj; // where the sound comes from; null: its own object

    void SetSoundsEnabled(bool isEnabled);
    void TakeOff() { _isLanded = false; }
    void Approach() {} // the sound stays as it is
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
