#pragma once
// Dims the screen except for a hole, and lets the player touch only what the current step of the tutorial allows.
//
//     {"type": "FTUEOverlay", "_overlay": "Shade:Image", "_group": ":CanvasGroup", "_bottomGradiant": "Gradient"}
//
//     overlay->Show({.HighlightRect = door, .InteractRect = door, .OnInteract = next});       // fades in
//     overlay->SetInteractableRect(door);                                // until then nothing can be touched
//     overlay->Hide(0.25f);
//
// It belongs on an object that fills the screen. Its shade is a child of that object and receives all touches; those
// that are allowed are passed on to whatever is beneath.
#include "engine/ui/Image.h"
#include "features/tutorial/ScreenRects.h"
#include "screens/ui/input/EventPassThrough.h"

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
        Action OnClickBlocked, OnInteract;        // after a forbidden tap; after an allowed one, or a time limit
        std::optional<bool> RoundedHighlightRect; // empty: as before
        bool HideHighlightRect = false;           // the whole screen is dim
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
    float _cornerRadius = 28; // for holes that aren't round

    std::shared_ptr<Objects> AllowedInteractObjects = std::make_shared<Objects>(); // empty: all

    void Show(const Info& info);
    void MoveTo(const Info& info); // its hole moves there
    void Hide(float seconds);      // everything can be touched from now on
    void HideImmediate();
    // Moves the hole immediately, after a highlighted object has moved, unless the hole is moving already.
    void Follow(Rect highlight);

    void BlockInteraction(bool isBlocked) { _interactRect = isBlocked ? cNowhere : cWholeScreen; }
    void SetInteractableRect(Rect rect) { _interactRect = rect; }
    void StartWaitCompleteRoutine(float seconds); // then it continues as if the player had tapped; 0: never
    void OnClickBlocker() const;                  // after a tap that isn't allowed

    bool IsShown() const { return Owner().IsActive() && !_isHiding; }
    bool IsMoving() const;

    void Update() override;
    void OnPointerEnter(PointerEvent& event) override { PassAny(event, &IPointerEnterHandler::OnPointerEnter); }
    void OnPointerExit(PointerEvent& event) override { PassAny(event, &IPointerExitHandler::OnPointerExit); }
    void OnPointerDown(PointerEvent& event) override { PassAny(event, &IPointerDownHandler::OnPointerDown); }
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { PassDrag(event, &IPotentialDragHandler::OnPotentialDrag); }
    void OnBeginDrag(PointerEvent& event) override { PassDrag(event, &IBeginDragHandler::OnBeginDrag); }
    void OnDrag(PointerEvent& event) override { Pass(event, &IDragHandler::OnDrag, _dragged); }
    void OnEndDrag(PointerEvent& event) override;
    void OnDrop(PointerEvent& event) override { PassDrag(event, &IDropHandler::OnDrop); }
    void OnScroll(PointerEvent& event) override { PassAny(event, &IScrollHandler::OnScroll); }

private:
    void Take(const Info& info);
    void SetHole(Rect hole);
    void KillTransition();
    void Interact() const;
    bool IsInside(const PointerEvent& event) const;
    template<class I> bool Pass(PointerEvent& event, void (I::*moment)(PointerEvent&), Handle<SceneObject>& capture) {
        return ExecuteNextEventHandler(event, _overlay->Owner(), *AllowedInteractObjects, moment, capture);
    }
    template<class I> void PassAny(PointerEvent& event, void (I::*moment)(PointerEvent&)) {
        if (_step.AllowAllPointerInteractions && IsInside(event)) Pass(event, moment, _pressed);
    }
    template<class I> void PassDrag(PointerEvent& event, void (I::*moment)(PointerEvent&)) {
        if ((_step.AllowAllPointerInteractions || _step.AllowDragAndDropInteractions) && IsInside(event))
            Pass(event, moment, _dragged);
    }

    Info _step;
    Rect _hole = cWholeScreen;
    Vec2 _laidOutFor;       // the screen's size when the hole was last set
    bool _isClosed = false; // there is no hole
    bool _isRounded = false;
    Rect _interactRect = cWholeScreen;
    bool _isHiding = false;
    TweenId _fade, _move, _wait;
    float _swallowsClicksFor = 0;
    Handle<SceneObject> _pressed, _dragged; // the objects that got the first event of a touch also get the rest
};

} // namespace Brackwen::Client
