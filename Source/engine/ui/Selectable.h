#pragma once
// The base class of buttons and other controls. It shows whether the control is pressed or disabled.
//
//     button->Clicked.Add({this, &Shop::OnBuy});
//     button->Interactable = canPay;
#include "core/weak/WeakEvent.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PointerEvents.h"

namespace Qz::Engine {

class Selectable : public Component,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler,
                   public INavigationHandler {
public:
    static void Describe(DescriptionOf<Selectable>& type);

    bool Interactable = true;
    bool IsInteractable() const; // also depends on the CanvasGroups around the control
    bool IsCovered() const;      // whether a tap on the control's centre would hit another object
    bool IsPressed() const noexcept { return _isPressed; }
    float ShownScale() const noexcept { return _scale; } // multiplies the object's own scale

    Handle<Graphic> _target; // graphic to tint; if empty, everything on and below the object except other controls
    Color _normalColor, _pressedColor{0.92f, 0.9f, 0.95f}, _disabledColor{0.6f, 0.58f, 0.68f};
    float _pressedScale = 0.96f;
    float _fadeSeconds = 0.08f;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    bool OnSubmit() override; // has the same effect as a tap
    void Enabled() override;
    void Update() override;
    void Disabled() override;

protected:
    enum class Look : uint8_t { Normal, Pressed, Disabled };
    // Shows the control's state. Derived classes can override this to show it differently. While the look changes,
    // `progress` increases from 0 to 1.
    virtual void Show(Look look, float progress);

private:
    Look CurrentLook() const;
    void TintBelow(SceneObject& object, Color color) const;

    bool _isPressed = false;
    Look _look = Look::Normal;
    float _progress = 1;
    Color _colorFrom, _color;
    float _scale = 1, _scaleFrom = 1;
};

// Selects the next control in that direction. If none is selected, or the selected one can't be tapped, the search
// begins at the screen's edge. Returns false if there is no next control.
bool SelectNext(Screen& screen, Vec2 direction);

class Button : public Selectable, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<Button>& type);
    Core::WeakEvent<> Clicked;
    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Qz::Engine
