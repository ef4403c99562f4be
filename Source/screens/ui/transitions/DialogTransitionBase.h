#pragma once
// One thing that moves when a panel opens, closes, or makes room for another. A kind of transition is written so:
//
//     class DialogTransitionSimpleShow final : public DialogTransitionBase {
//     public:
//         static void Describe(DescriptionOf<DialogTransitionSimpleShow>& type);
//         void HideImmediate() override { _group->Alpha = 0; }
//         void TransitionOpen(const TransitionDone& done) override { _group->Alpha = 1; PostTransition(done); }
//         …
//     };
//
// Each of the four must call back exactly once, now or later; one that is interrupted by another request or by an
// immediate jump doesn't. Those that a kind leaves out have ended at once.
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DialogTransitionBase;
class TransitionManager;
using TransitionDone = std::function<void(DialogTransitionBase&)>;

class DialogTransitionBase : public Component {
public:
    static void Describe(DescriptionOf<DialogTransitionBase>& type);

    bool HandleOpen = true, HandleClose = true, HandleHide = true, HandleReshow = true; // else it takes no part

    void Initialize(); // once: what is to open begins hidden
    virtual void HideImmediate() {}
    virtual void RevealImmediate() {}
    virtual void TransitionOpen(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionClose(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionHide(const TransitionDone& done) { PostTransition(done); }
    virtual void TransitionReshow(const TransitionDone& done) { PostTransition(done); }

    void Created() override; // announces itself to the nearest manager above
    void Destroyed() override;

protected:
    virtual void OnInitialize() {} // remembers where it stands, and what it moves
    void PostTransition(const TransitionDone& done) {
        if (done) done(*this);
    }

private:
    Handle<TransitionManager> _manager;
    bool _initialized = false;
};

} // namespace Brackwen::Client
