#pragma once
// Requests the tip that explains an element when the element is held or tapped.
//
//     {"type": "TapTipTarget", "TapTipId": "chips"},
//     {"type": "TapTipTrigger", "DataKey": ".Resource", "ActionName": "tap_tip_triggered", "Target": ":TapTipTarget"}
//
// The model gets the action when the hold is long enough, and "tap_tip_released" at its end.
#include "engine/ui/PointerEvents.h"
#include "screens/binding/SmartControl.h"

namespace Brackwen::Client {

class TapTipTrigger final : public SmartControl<ModelBase>, public IPointerDownHandler, public IPointerUpHandler {
public:
    static void Describe(DescriptionOf<TapTipTrigger>& type);

    std::string _clickActionName; // sent after a short press; if it is empty, a short press requests the tip, too
    float _delayInSeconds = 0.5f; // in real time
    Handle<Component> Target;     // where the tip points

    void Created() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void Disabled() override;

private:
    Value Param() const;
    void Send(const std::string& action) const;

    TweenId _tapTipDown;
};

} // namespace Brackwen::Client
