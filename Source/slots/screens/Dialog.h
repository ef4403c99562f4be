#pragma once
// A panel over the machine that the player reads and closes, such as the paytable.
//
//     {"type": "Dialog"}         // opens and closes its child "Body"; the body's "NP-closeButton" closes it
//
//     game.Events->DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);          // first; closing the dialog unlocks them
//     Handle<Dialog> dialog;
//     co_await ShowDialog(game, "fruit", "Prefabs/Paytable", dialog);    // empty if it can't be loaded: unlock them then
//     dialog->OnClosing = [this] { … };
//     dialog->Close();
//
// An Animator on the same object shows the dialog with its first state, and hides it with the state "Close". Without an
// Animator, the body grows and shrinks.
#include "engine/animation/Animator.h"
#include "engine/ui/Layout.h"
#include "slots/controls/BaseButton.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class Dialog : public Component {
public:
    static void Describe(DescriptionOf<Dialog>& type);
    void Created() override;

    void Open();  // a second call only makes IsOpening() return false
    void Close(); // only the first call counts; waits until the dialog has opened
    bool IsOpening() const noexcept { return _isOpening; }
    SceneObject* Body() const { return Owner().Find("Body"); } // null if it has none
    std::function<void()> OnClosing;                           // called when it begins to close

private:
    Routine ComeUp();
    Routine GoAway();
    Routine Scale(Vec2 from, Vec2 to, Ease ease);
    Routine WhenPlayed(); // waits for the animator's current state
    void OnCloseButton(Ref<BaseButton>) { Close(); }

    Handle<SceneObject> closeButton;
    bool _wasOpened = false, _isOpening = false, _isClosing = false;
};

// Shows a dialog in the middle of the machine's view, over everything else.
Routine ShowDialog(SlotGame& game, std::string bundle, std::string path, Handle<Dialog>& shown);

// A panel that appears and disappears without an animation.
class SimpleDialog : public Component {
public:
    static void Describe(DescriptionOf<SimpleDialog>& type);
    void Start() override;
    virtual void Close();

private:
    void OnCloseButton(Ref<BaseButton>) { Close(); }
    Handle<SceneObject> closeButton;
};

// Closing it sends "ClosePaytable" and unlocks the controls.
class PaytableDialog final : public SimpleDialog {
public:
    static void Describe(DescriptionOf<PaytableDialog>& type);
    void Close() override;
};

// Scales its object so that content that was made for `ContentSize` fills the available space.
class DialogContentFitter final : public Component, public ISizeListener {
public:
    static void Describe(DescriptionOf<DialogContentFitter>& type);
    void Created() override;
    void SizeChanged() override;

private:
    Vec2 ContentSize; // if one side is 0, only the other one counts
};

} // namespace ZodaDerira2
