#pragma once
// Runs all transitions of a panel together, and calls back when the last one has ended.
//
//     {"name": "Shop", "components": [{"type": "TransitionManager"}, {"type": "DialogTransitionFade"}, …]}
//
//     transitions->Reveal([this] { OnShown(); });
//     transitions->StackHide([this] { OnHidden(); });      // if the panel is still opening, waits for it
//
// Transitions on and below its object register themselves (DialogTransitionBase.h). If there are several requests
// during a run, only the last one is carried out afterwards, and the callbacks of the others are never called.
#include "screens/ui/transitions/DialogTransitionBase.h"

namespace Brackwen::Client {

enum class TransitionState : int32_t {
    lifecycle_hidden,
    lifecycle_revealing,
    revealed,
    stack_hiding, // another panel is about to cover this one
    stack_hidden,
    stack_revealing,
    lifecycle_closing,
    lifecycle_closed
};

// Starts the transitions on and below its object one after another, `Offset` seconds apart.
class DialogTransitionOffsetter final : public Component {
public:
    static void Describe(DescriptionOf<DialogTransitionOffsetter>& type);
    float Offset = 0;
};

class TransitionManager final : public Component {
public:
    using Done = std::function<void()>;

    static void Describe(DescriptionOf<TransitionManager>& type);

    TransitionState CurrentTransitionState() const noexcept { return _current; }
    TransitionState DesiredTransitionState() const noexcept { return _desired; }
    bool HasTransitions() const noexcept { return !_elements.empty(); }

    // These functions return true if the request starts now, or once the current run has ended. They return false if
    // the panel is already in the requested state or on its way there. In that case, only Reveal() calls `done`,
    // immediately. Reveal() runs TransitionOpen if the panel is in the state lifecycle_hidden, otherwise
    // TransitionReshow.
    bool Reveal(Done done);
    bool StackHide(Done done);
    bool Close(Done done);

    // These functions change the state without animation. No callback is called, not even that of a running request.
    void HideImmediate() { Jump(TransitionState::lifecycle_hidden, &DialogTransitionBase::HideImmediate); }
    void RevealImmediate() { Jump(TransitionState::revealed, &DialogTransitionBase::RevealImmediate); }

    void Initialize(); // hides the elements that are about to open; later calls only affect new transitions

    void RegisterChildTransition(DialogTransitionBase& transition, const DialogTransitionOffsetter* offsetter);
    void UnregisterChildTransition(DialogTransitionBase& transition);

private:
    // Specifies which transitions take part in a request, and what they do.
    struct Request {
        bool DialogTransitionBase::*handles;
        void (DialogTransitionBase::*start)(const TransitionDone&);
        TransitionState during, end;
    };
    struct Element {
        const Object* key; // identifies the element; never dereferenced
        float offset;
        std::vector<Handle<DialogTransitionBase>> transitions;
    };
    static const Request cOpen, cReshow, cHide, cClose;

    void Run(const Request& request, Done done);
    void StartTransition(DialogTransitionBase& transition, const Request& request, float delay);
    void SingleTransitionCompleted(DialogTransitionBase& transition);
    void Complete();
    void Jump(TransitionState state, void (DialogTransitionBase::*jump)());

    TransitionState _current = TransitionState::lifecycle_hidden, _desired = TransitionState::lifecycle_hidden;
    TransitionState _end = TransitionState::lifecycle_hidden; // the state in which the current run ends
    Done _currentDone, _desiredDone;
    std::vector<Element> _elements;
    std::vector<const DialogTransitionBase*> _awaited; // transitions that are running or about to start
    std::vector<TweenId> _delayed;
    uint64_t _runNumber = 0;
};

} // namespace Brackwen::Client
