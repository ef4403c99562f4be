#pragma once
// Dims the screen except for a hole, and lets the player touch only what the current step of the tutorial allows.
//
//     {"type": "FTUEOverlay", "_overlay": "Shade:Image", "_group": ":CanvasGroup", "_bottomGradiant": "Gradient"}
//
//     overlay->Show({.HighlightRect = door, .InteractRect = door, .OnInteract = next});       // fades in
//     overlay->SetInteractableRect(door);                                // nothing can be touched before this call
//     overlay->Hide(0.25f);
//
// Add this component to an object that fills the screen. The shade is a child of that object and receives all touches.
// Allowed touches are passed on to the objects below.
#include "engine/ui/Image.h"
#include "features/tutorial/ScreenRects.h"
#include "screens/ui/input/EventPassThrough.h"

#include <map>

namespace Brackwen::Client {

class FTUEOverlay final : public Component,
                          public IPointerEnterHandler,
                          public IPointerExitHandler,
                          public IPointerDownHandler,
                          public IPointerUpHandler,
                          public IPointerClickHandler,
                          public IPotentialDragHandler,
                          public IBeginDragHandler,
                          public IDragHandler,
                          public IEndDragHandler,
                          public IDropHandler,
                          public IScrollHandler {
public:
    using Action = std::function<void()>;
    struct Info {
        Rect HighlightRect = cWholeScreen; // the hole
        Rect InteractRect = cWholeScreen;
        Action OnClickBlocked, OnInteract;        // called after a forbidden tap; after an allowed tap or a timeout
        std::optional<bool> RoundedHighlightRect; // whether the hole is round; empty: unchanged
        bool HideHighlightRect = false;           // true dims the whole screen
        bool AllowAllPointerInteractions = true, AllowClickInteractions = true, AllowDragAndDropInteractions = true;
        bool BottomGradiantVisible = false;
        TimeSpan InteractTimeout; // the minimum time between two taps
    };
    using Objects = std::vector<Handle<SceneObject>>;
    static constexpr float cFadeTime = 0.25f;

    static void Describe(DescriptionOf<FTUEOverlay>& type);

    Handle<Image> _overlay;
    Handle<CanvasGroup> _group;
    Handle<SceneObject> _bottomGradiant;
    float _cornerRadius = 28; // corner radius of holes that aren't round

    std::shared_ptr<Objects> AllowedInteractObjects = std::make_shared<Objects>(); // empty: all can be touched

    void Show(const Info& info);
    void MoveTo(const Info& info); // animates the hole to its new place
    void Hide(float seconds);      // fades out; everything can be touched immediately
    void HideImmediate();
    // Moves the hole to a highlighted object that has moved. Does nothing while the hole itself is still moving.
    void Follow(Rect highlight);

    void BlockInteraction(bool isBlocked) { SetInteractableRect(isBlocked ? cNowhere : cWholeScreen); }
    void SetInteractableRect(Rect rect);
    void StartWaitCompleteRoutine(float seconds); // simulates an allowed tap after this time; 0: never
    void OnClickBlocker() const;                  // called after a tap that isn't allowed

    bool IsShown() const { return Owner().IsActive() && !_isHiding; }
    bool IsMoving() const;

    void Update() override;
    void OnPointerEnter(PointerEvent& event) override { PassAny(event, &IPointerEnterHandler::OnPointerEnter); }
    void OnPointerExit(PointerEvent& event) override { PassAny(event, &IPointerExitHandler::OnPointerExit); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { PassDrag(event, &IPotentialDragHandler::OnPotentialDrag); }
    void OnBeginDrag(PointerEvent& event) override { PassDrag(event, &IBeginDragHandler::OnBeginDrag); }
    void OnDrag(PointerEvent& event) override { Pass(event, &IDragHandler::OnDrag, _touches[event.finger].dragged); }
    void OnEndDrag(PointerEvent& event) override;
    void OnDrop(PointerEvent& event) override { PassDrag(event, &IDropHandler::OnDrop); }
    void OnScroll(PointerEvent& event) override { PassAny(event, &IScrollHandler::OnScroll); }

private:
    struct Touch {                            // what one finger has touched through the overlay
        Handle<SceneObject> button;           // the button under the finger when it went down
        Handle<SceneObject> pressed, dragged; // the objects that receive all further events of the touch
    };

    void ApplyInfo(const Info& info);
    void UpdateTaps();      // decides whether the overlay or the objects below it receive taps
    bool IsPressed() const; // whether a finger has pressed an object through the overlay
    void SetHole(Rect hole);
    void KillTransition();
    void CallOnInteract() const;
    bool IsInside(const PointerEvent& event) const;
    SceneObject* FindButton(Vec2 pixel) const; // the topmost one below the overlay; null if there is none
    template<class I> bool Pass(PointerEvent& event, void (I::*moment)(PointerEvent&), Handle<SceneObject>& capture) {
        return ExecuteNextEventHandler(event, _overlay->Owner(), *AllowedInteractObjects, moment, capture);
    }
    template<class I> void PassAny(PointerEvent& event, void (I::*moment)(PointerEvent&)) {
        if (_step.AllowAllPointerInteractions && IsInside(event)) Pass(event, moment, _touches[event.finger].pressed);
    }
    template<class I> void PassDrag(PointerEvent& event, void (I::*moment)(PointerEvent&)) {
        if ((_step.AllowAllPointerInteractions || _step.AllowDragAndDropInteractions) && IsInside(event))
            Pass(event, moment, _touches[event.finger].dragged);
    }

    Info _step;
    Rect _hole = cWholeScreen;
    Vec2 _laidOutFor;       // the screen's size when the hole was last set
    bool _isClosed = false; // true if there is no hole
    bool _isRounded = false;
    Rect _interactRect = cWholeScreen;
    bool _isHiding = false;
    TweenId _fade, _move, _wait;
    float _secondsToNextClick = 0;
    std::map<int32_t, Touch> _touches; // by the number of the finger
};

} // namespace Brackwen::Client
