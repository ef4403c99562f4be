#pragma once
// A control that a player can press or set. It shows whether it is pressed, and whether it can be used at all.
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
    bool IsInteractable() const; // also depends on the groups that it is in
    bool IsCovered() const;      // a tap on its middle would hit something else
    bool IsPressed() const noexcept { return _isPressed; }
    float ShownScale() const noexcept { return _scale; } // multiplies the object's own scale

    Handle<Graphic> _target; // what is tinted; if empty: the object and all below it, except for other controls
    Color _normalColor, _pressedColor{0.92f, 0.9f, 0.95f}, _disabledColor{0.6f, 0.58f, 0.68f};
    float _pressedScale = 0.96f;
    float _fadeSeconds = 0.08f;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    bool OnSubmit() override; // does what a tap does
    void Enabled() override;
    void Update() override;
    void Disabled() override;

protected:
    enum class Look : uint8_t { Normal, Pressed, Disabled };
    // Shows the control's state. Derived classes may show it differently. From one look to the next, `progress` goes
    // from 0 to 1.
    virtual void Show(Look look, float progress);

private:
    Look Now() const;
    void Tint(SceneObject& object, Color color) const;

    bool _isPressed = false;
    Look _look = Look::Normal;
    float _progress = 1;
    Color _from, _shown;
    float _scale = 1, _scaleFrom = 1;
};

// Selects the next control in that direction. If none is selected, or the selected one can't be tapped, the search
// begins at the screen's edge. Returns false if there is no next control.
bool SelectNext(Screen& screen, Vec2 way);

class Button : public Selectable, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<Button>& type);
    Core::WeakEvent<> Clicked;
    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Qz::Engine
