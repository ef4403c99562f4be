#pragma once
// Lets all that moves on a panel move together, and tells when the last of it has ended.
//
//     {"name": "Shop", "components": [{"type": "TransitionManager"}, {"type": "DialogTransitionFade"}, …]}
//
//     transitions->Reveal([this] { OnShown(); });
//     transitions->StackHide([this] { OnHidden(); });      // asked meanwhile: it begins when the panel is shown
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

// The transitions at and below its object start one after another, so many seconds apart.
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

    // Give true if the request runs, or waits for the one that does. Only the first Reveal opens the panel; after that
    // it comes back. One that is shown already, or on its way, calls back at once; one that is hidden or closed already
    // doesn't call back.
    bool Reveal(Done done);
    bool StackHide(Done done);
    bool Close(Done done);

    // Without any movement, and without any callback, also of what runs.
    void HideImmediate() { Jump(TransitionState::lifecycle_hidden, &DialogTransitionBase::HideImmediate); }
    void RevealImmediate() { Jump(TransitionState::revealed, &DialogTransitionBase::RevealImmediate); }

    void Initialize(); // puts what is to open into its first position; new transitions may join at any time

    void RegisterChildTransition(DialogTransitionBase& transition, const DialogTransitionOffsetter* offsetter);
    void UnregisterChildTransition(DialogTransitionBase& transition);

private:
    // What takes part in a request, and what it then does.
    struct Request {
        bool DialogTransitionBase::*handles;
        void (DialogTransitionBase::*start)(const TransitionDone&);
        TransitionState during, end;
    };
    struct Element {
        const Object* key; // only compared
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
    TransitionState _end = TransitionState::lifecycle_hidden; // of the run
    Done _currentDone, _desiredDone;
    std::vector<Element> _elements;
    std::vector<const DialogTransitionBase*> _awaited; // started, or about to
    std::vector<TweenId> _delayed;
    uint64_t _run = 0;
};

} // namespace Brackwen::Client
