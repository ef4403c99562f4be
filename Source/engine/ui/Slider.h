#pragma once
// Sets a number by dragging, or only shows it, like a progress bar.
//
//     {"type": "Slider", "_most": 100, "_value": 40, "_fillArea": "Bar/Fill", "_handle": "Bar/Knob"}
#include "engine/ui/Selectable.h"

namespace Qz::Engine {

class Slider : public Selectable, public IDragHandler, public IPotentialDragHandler {
public:
    static void Describe(DescriptionOf<Slider>& type);
    float _least = 0, _most = 1;
    bool _isWhole = false; // whole numbers only
    bool _isVertical = false;
    Handle<SceneObject> _fillArea; // extends from the start to the value
    Handle<SceneObject> _handle;   // placed at the value

    float Value() const noexcept { return _value; }
    void Set(float value); // clamped to the bounds
    void SetSilently(float value);
    Core::WeakEvent<float> Changed;

    void Created() override;
    void LateUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    bool OnMove(Vec2 direction) override; // arrow keys along the slider change the value

private:
    float _value = 0;
};

} // namespace Qz::Engine
