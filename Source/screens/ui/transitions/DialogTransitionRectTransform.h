#pragma once
// Opens and closes a drawer: its rectangle moves between the rectangles of two invisible siblings.
//
//     {"type": "DialogTransitionRectTransform", "_close": "Closed", "_open": "Open", "_transitionTime": 0.3}
//
// If the movement is reversed halfway, it takes half the time.
#include "screens/ui/transitions/DialogTransitionBase.h"

#include <array>

namespace Brackwen::Client {

class DialogTransitionRectTransform final : public DialogTransitionBase {
public:
    enum class State : uint8_t { PartiallyOpen = 0, Open = 1, Closed = 2, InTransition = 4, Opening = 5, Closing = 6 };

    static void Describe(DescriptionOf<DialogTransitionRectTransform>& type);

    Handle<SceneObject> _close, _open;
    Engine::Ease Ease = Engine::Ease::QuadraticOut;
    float _transitionTime = 0.25f; // seconds of game time
    bool _allEdgesMoveAtTheSameSpeed = false;

    State CurrentState() const;
    float OpenWidth() const { return OpenSize().x; }
    float OpenHeight() const { return OpenSize().y; }
    void SetOpenWidth(float width) { SetOpenSize(&Vec2::x, width); }
    void SetOpenHeight(float height) { SetOpenSize(&Vec2::y, height); }

    void Update() override;
    void HideImmediate() override { Jump(false); }
    void RevealImmediate() override { Jump(true); }
    void TransitionOpen(const TransitionDone& done) override { StartTransition(Transition::Opening, done); }
    void TransitionReshow(const TransitionDone& done) override { StartTransition(Transition::Opening, done); }
    void TransitionClose(const TransitionDone& done) override { StartTransition(Transition::Closing, done); }
    void TransitionHide(const TransitionDone& done) override { StartTransition(Transition::Closing, done); }

private:
    enum class Transition : uint8_t { None, Opening, Closing };
    struct Edge {
        float from = 0, by = 0, seconds = 0;
    };
    bool IsValid() const { return _close && _open; }
    void StartTransition(Transition transition, const TransitionDone& done);
    void SetEdges(float elapsed);
    void Complete();
    void Jump(bool isOpen);
    Vec2 OpenSize() const;
    void SetOpenSize(float Vec2::*axis, float size);

    Transition _transition = Transition::None;
    float _interval = 0;        // how far the drawer is open, from 0 to `_transitionTime`
    float _elapsed = 0;         // seconds since the current transition started
    std::array<Edge, 4> _edges; // left, bottom, right, top
    std::vector<TransitionDone> _callbacks;
};

} // namespace Brackwen::Client
