#pragma once
// Requests an element's tap tip when the player taps or holds the element.
//
//     {"type": "TapTipTarget", "TapTipId": "chips"},
//     {"type": "TapTipTrigger", "DataKey": ".Resource", "ActionName": "tap_tip_triggered", "Target": ":TapTipTarget"}
//
// The model receives ActionName once the element has been held long enough, and "tap_tip_released" when the player
// releases it.
#include "engine/ui/PointerEvents.h"
#include "screens/binding/SmartControl.h"

namespace Brackwen::Client {

class TapTipTrigger final : public SmartControl<ModelBase>, public IPointerDownHandler, public IPointerUpHandler {
public:
    static void Describe(DescriptionOf<TapTipTrigger>& type);

    std::string _clickActionName; // action sent after a short press; if empty, a short press also requests the tip
    float _delayInSeconds = 0.5f; // hold time until the tip is requested, in real time
    Handle<Component> Target;     // the TapTipTarget that the tip points at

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
