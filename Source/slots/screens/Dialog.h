#pragma once
// A panel over the machine that the player can close, such as the paytable.
//
//     {"type": "Dialog"}         // animates its child "Body"; the body's "NP-closeButton" closes the dialog
//
//     game.Events->DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);          // closing the dialog unlocks the controls
//     Handle<Dialog> dialog;
//     co_await ShowDialog(game, "fruit", "Prefabs/Paytable", dialog);    // if `dialog` is null, unlock the controls
//     dialog->OnClosing = [this] { … };
//     dialog->Close();
//
// If the same object has an Animator, its initial state shows the dialog, and its state "Close" hides it. Without an
// Animator, the body is scaled up and down.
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
    void Close(); // only the first call has an effect; waits until the dialog has opened
    bool IsOpening() const noexcept { return _isOpening; }
    SceneObject* Body() const { return Owner().Find("Body"); } // null if the dialog has no body
    std::function<void()> OnClosing;                           // called when the dialog begins to close

private:
    Routine PlayOpening();
    Routine CloseAndDestroy();
    Routine ScaleBody(Vec2 from, Vec2 to, Ease ease);
    Routine WaitForAnimation(); // waits for the end of the animator's current state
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

// The panel of the paytable. Closing it sends "ClosePaytable" and unlocks the controls.
class PaytableDialog final : public SimpleDialog {
public:
    static void Describe(DescriptionOf<PaytableDialog>& type);
    void Close() override;
};

// Scales its object so that content designed for `ContentSize` fits the available space.
class DialogContentFitter final : public Component, public ISizeListener {
public:
    static void Describe(DescriptionOf<DialogContentFitter>& type);
    void Created() override;
    void SizeChanged() override;

private:
    Vec2 ContentSize; // if one side is 0, only the other side is considered
};

} // namespace ZodaDerira2
