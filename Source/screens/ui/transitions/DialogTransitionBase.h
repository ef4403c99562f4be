#pragma once
// Animates an element when its panel opens, closes, or is covered by another panel. A derived class looks like this:
//
//     class DialogTransitionSimpleShow final : public DialogTransitionBase {
//     public:
//         static void Describe(DescriptionOf<DialogTransitionSimpleShow>& type);
//         void HideImmediate() override { _group->Alpha = 0; }
//         void TransitionOpen(const TransitionDone& done) override { _group->Alpha = 1; PostTransition(done); }
//         …
//     };
//
// Each of the four Transition… functions must call `done` exactly once, immediately or later, unless another transition
// or an immediate change interrupts it. The default implementations call `done` immediately.
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DialogTransitionBase;
class TransitionManager;
using TransitionDone = std::function<void(DialogTransitionBase&)>;

class DialogTransitionBase : public Component {
public:
    static void Describe(DescriptionOf<DialogTransitionBase>& type);

    bool HandleOpen = true, HandleClose = true, HandleHide = true, HandleReshow = true; // false: skips that transition

    void Initialize(); // runs only once; with HandleOpen, hides the element unless the panel is already visible
    virtual void HideImmediate() {}
    virtual void RevealImmediate() {}
    virtual void TransitionOpen(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionClose(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionHide(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionReshow(const TransitionDone& done) { PostTransition(done); }

    void Created() override; // registers with the nearest TransitionManager above
    void Destroyed() override;

protected:
    virtual void OnInitialize() {} // for example, finds the canvas group or stores the original position
    void PostTransition(const TransitionDone& done) {
        if (done) done(*this);
    }

private:
    Handle<TransitionManager> _manager;
    bool _initialized = false;
};

} // namespace Brackwen::Client
