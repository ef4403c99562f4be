#pragma once
// One thing that moves when a panel opens, closes, or makes room for another. A kind of transition looks like this:
//
//     class DialogTransitionSimpleShow final : public DialogTransitionBase {
//     public:
//         static void Describe(DescriptionOf<DialogTransitionSimpleShow>& type);
//         void HideImmediate() override { _group->Alpha = 0; }
//         void TransitionOpen(const TransitionDone& done) override { _group->Alpha = 1; PostTransition(done); }
//         …
//     };
//
// Each of the four Transition… functions has to call back exactly once, now or later, unless another request or an
// immediate jump interrupts it. Functions that a class doesn't override end immediately.
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DialogTransitionBase;
class TransitionManager;
using TransitionDone = std::function<void(DialogTransitionBase&)>;

class DialogTransitionBase : public Component {
public:
    static void Describe(DescriptionOf<DialogTransitionBase>& type);

    bool HandleOpen = true, HandleClose = true, HandleHide = true, HandleReshow = true; // false: it takes no part

    void Initialize(); // runs once; with HandleOpen it begins hidden, unless the panel is already shown
    virtual void HideImmediate() {}
    virtual void RevealImmediate() {}
    virtual void TransitionOpen(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionClose(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionHide(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionReshow(const TransitionDone& done) { PostTransition(done); }

    void Created() override; // announces itself to the nearest manager above
    void Destroyed() override;

protected:
    virtual void OnInitialize() {} // finds the canvas group, stores the original position …
    void PostTransition(const TransitionDone& done) {
        if (done) done(*this);
    }

private:
    Handle<TransitionManager> _manager;
    bool _initialized = false;
};

} // namespace Brackwen::Client
