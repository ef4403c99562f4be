#pragma once
// An arrow that shows new players where to tap. It points at a ZidorFTUETarget. Each step of the tutorial specifies the
// ID of its target.
//
//     {"type": "ZidorFTUETarget", "_targetId": "powerup_button", "_offset": [0, 90], "_direction": "Down"}
//
//     registry->TriggerAction("zidor_ftue_trigger_pointer_target", ZidorFTUETriggerParam{"powerup_button"});
//     registry->TriggerAction("zidor_ftue_hide_pointer", true);        // `true` hides the arrow without fading
#include "screens/binding/binders/IdBinders.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

void Describe(DescriptionOf<PointerDirection>& type);

class ZidorFTUETarget final : public Component, public IBindableID {
public:
    static void Describe(DescriptionOf<ZidorFTUETarget>& type);
    std::string _targetId;
    Vec2 _offset;                                         // from the target to the arrow
    PointerDirection _direction = PointerDirection::Auto; // Auto uses the direction of the tutorial step

    void SetBindableID(const std::string& id) override { _targetId = id; }
    void Trigger(std::optional<float> duration, PointerDirection direction);

    void Created() override;

private:
    void OnZidorFTUETriggerPointerTarget(const ZidorFTUETriggerParam& request);

    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

class ZidorFTUEPanel final : public BrackwenStackedPanel {
public:
    static void Describe(DescriptionOf<ZidorFTUEPanel>& type);

    Handle<SceneObject> _pointerRoot, _leftPointer, _rightPointer, _upPointer, _downPointer;
    Handle<Engine::CanvasGroup> _pointerCanvasGroup;
    Handle<Camera> WorldCamera; // for targets that are specified by a world position

    void Show() override;
    void Hide() override;

private:
    void OnZidorFTUEShowPointer(const ZidorFTUEPointerParam& request);
    void OnZidorFTUEHidePointer(const Value& param);
    void ShowPointer(Vec2 position, PointerDirection direction, std::optional<float> duration);
    void DismissPointer();
    void HidePointer();
    TweenId FadePointer(float alpha, std::function<void()> done = nullptr);

    TweenId _wait, _fade;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
