#pragma once
// On or off; in a group, one of several.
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
    bool _mayBeNone = false; // the one that is on can be tapped off
    std::vector<Toggle*> Toggles() const;
    Toggle* On() const; // null if there is none

private:
    friend class Toggle;
    std::vector<Handle<Toggle>> _toggles;
};

class Toggle : public Selectable, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<Toggle>& type);
    Handle<SceneObject> _mark; // active while it is on
    Handle<ToggleGroup> _group;

    bool IsOn() const noexcept { return _isOn; }
    void Set(bool isOn);
    void SetSilently(bool isOn);
    void Join(ToggleGroup* group); // null: leaves the toggle's group
    Core::WeakEvent<bool> Changed;

    void Created() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    bool _isOn = false;
};

} // namespace Qz::Engine
