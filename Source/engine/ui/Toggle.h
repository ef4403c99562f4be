#pragma once
// A switch that is on or off. In a group, turning a toggle on turns off the previous one.
//
//     toggle->Changed.Add({this, &Settings::OnMusic});     // gets the new value
//     toggle->Set(true);
//     toggle->SetSilently(true);                           // without calling Changed
#include "engine/ui/Selectable.h"

namespace Qz::Engine {

class Toggle;

class ToggleGroup : public Component {
public:
    static void Describe(DescriptionOf<ToggleGroup>& type);
    bool _mayBeNone = false; // true: the toggle that is on can be turned off by a tap
    std::vector<Toggle*> Toggles() const;
    Toggle* SelectedToggle() const; // returns the toggle that is on, or null

private:
    friend class Toggle;
    std::vector<Handle<Toggle>> _toggles;
};

class Toggle : public Selectable, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<Toggle>& type);
    Handle<SceneObject> _mark; // active while the toggle is on
    Handle<ToggleGroup> _group;

    bool IsOn() const noexcept { return _isOn; }
    void Set(bool isOn);
    void SetSilently(bool isOn);
    void Join(ToggleGroup* group); // null removes the toggle from its group
    Core::WeakEvent<bool> Changed;

    void Created() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    bool _isOn = false;
    std::optional<TimeSpan> _lastTap;
    bool _isSecondTouch = false;
};

} // namespace Qz::Engine
