#pragma once
// Components that show and hide objects depending on a toggle, a held touch or a number.
//
//     {"type": "Toggle"}, {"type": "ToggleVisibilityHelper", "Targets": ["Details", "Details2"]}
//     {"type": "PressAndHoldToggle", "_toHide": ["Front"], "_toShow": ["Back"]}
//     {"type": "IntBinder", "DataKey": "Rank"},
//     {"type": "ActiveObjectBaseOnIntValue", "targetObjects": ["Gold", "Silver", "Bronze"]}
#include "engine/ui/Toggle.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class ToggleVisibilityHelper final : public Component {
public:
    static void Describe(DescriptionOf<ToggleVisibilityHelper>& type);
    std::vector<Handle<SceneObject>> Targets;

    void Created() override;
    void Start() override;
    void SetTargetsActiveValue(bool isActive);

private:
    Handle<Toggle> _toggle;
};

// Shows `Element` while the toggle on the same object is on. The toggle is reset to DefaultEnabled each time it is
// enabled.
class ToggleElement final : public Component {
public:
    static void Describe(DescriptionOf<ToggleElement>& type);
    Handle<SceneObject> Element;
    bool DefaultEnabled = false;

    void Created() override;
    void Enabled() override;

private:
    void OnToggleChanged(bool isOn);

    Handle<Toggle> _toggle;
};

// Adds the toggle on its object to the nearest group above.
class AddToToggleGroup final : public Component {
public:
    static void Describe(DescriptionOf<AddToToggleGroup>& type);
    void Start() override;
};

class PressAndHoldToggle final : public Component, public IPointerDownHandler, public IPointerUpHandler {
public:
    static void Describe(DescriptionOf<PressAndHoldToggle>& type);
    std::vector<Handle<SceneObject>> _toHide, _toShow;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    std::vector<std::pair<Handle<SceneObject>, bool>> _before; // the objects, and whether they were active
};

// Shows the target object whose index is the value of the IntBinder on the same object, and hides the others.
class ActiveObjectBaseOnIntValue final : public Component {
public:
    static void Describe(DescriptionOf<ActiveObjectBaseOnIntValue>& type);
    std::vector<Handle<SceneObject>> targetObjects;

    void Created() override;

private:
    void OnValueChange(int32_t value);
};

// Reports when its object is enabled, disabled and destroyed.
//
//     model->Get<SceneObjectStateListener>()->WhenEnabled.Add({this, &Character::OnModelEnabled});
class SceneObjectStateListener final : public Component {
public:
    static void Describe(DescriptionOf<SceneObjectStateListener>& type);
    Core::WeakEvent<Ref<SceneObject>> WhenEnabled, WhenDisabled, WhenDestroyed;

    void Enabled() override { WhenEnabled.Invoke(RefTo(&Owner())); }
    void Disabled() override { WhenDisabled.Invoke(RefTo(&Owner())); }
    void Destroyed() override { WhenDestroyed.Invoke(RefTo(&Owner())); }
};

} // namespace Brackwen::Client
