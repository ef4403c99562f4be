#pragma once
// Runs all transitions of a panel together, and calls back when the last one has ended.
//
//     {"name": "Shop", "components": [{"type": "TransitionManager"}, {"type": "DialogTransitionFade"}, …]}
//
//     transitions->Reveal([this] { OnShown(); });
//     transitions->StackHide([this] { OnHidden(); });      // requested in the meantime: begins when the panel is shown
//
// The transitions below it announce themselves (DialogTransitionBase.h). Of several requests during a run the last one
// counts; the others' callbacks never run.
#include "screens/ui/transitions/DialogTransitionBase.h"

namespace Brackwen::Client {

enum class TransitionState : int32_t {
    lifecycle_hidden,
    lifecycle_revealing,
    revealed,
    stack_hiding, // another panel is to cover it
    stack_hidden,
    stack_revealing,
    lifecycle_closing,
    lifecycle_closed
};

// The transitions at and below its object start one after another, `Offset` seconds apart.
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

    // These return true if the request begins now, or once the current one has ended. Reveal runs TransitionOpen if the
    // panel is in the state lifecycle_hidden, otherwise TransitionReshow. If the panel is already in the requested
    // state, or on its way there, they return false. Only Reveal then calls back, immediately.
    bool Reveal(Done done);
    bool StackHide(Done done);
    bool Close(Done done);

    // Without any movement, and without any callback, even of a request that is running.
    void HideImmediate() { Jump(TransitionState::lifecycle_hidden, &DialogTransitionBase::HideImmediate); }
    void RevealImmediate() { Jump(TransitionState::revealed, &DialogTransitionBase::RevealImmediate); }

    void Initialize(); // hides the elements that are about to open; runs again for transitions that join later

    void RegisterChildTransition(DialogTransitionBase& transition, const DialogTransitionOffsetter* offsetter);
    void UnregisterChildTransition(DialogTransitionBase& transition);

private:
    // Which transitions take part in a request, and what they do.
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
    void Begin(DialogTransitionBase& transition, const Request& request, float delay);
    void SingleTransitionCompleted(DialogTransitionBase& transition);
    void Complete();
    void Jump(TransitionState state, void (DialogTransitionBase::*jump)());

    TransitionState _current = TransitionState::lifecycle_hidden, _desired = TransitionState::lifecycle_hidden;
    TransitionState _end = TransitionState::lifecycle_hidden; // the state in which the current run ends
    Done _currentDone, _desiredDone;
    std::vector<Element> _elements;
    std::vector<const DialogTransitionBase*> _awaited; // started, or about to
    std::vector<TweenId> _delayed;
    uint64_t _run = 0;
};

} // namespace Brackwen::Client
