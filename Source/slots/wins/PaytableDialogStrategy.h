#pragma once
// Opens the paytable: a dialog with cards that explain the payouts of the symbols and the paylines.
//
//     "Paytable": {"Type": "PaytableDialogStrategy", "Strategies": {"SubStrategies": ["LineCards"]},
//                  "MetaData": {"BundleName": "_common/zodaderira2", "PathName": "Prefabs/Paytable/Paytable"}}
//     "Bet": {"Strategies": {"PaytableDialog": "Paytable"}}              the help button opens the paytable
//     "wait Paytable ShowPaytable"                                       a sequence opens the paytable
//
//     Paytable.OnPaytableDialogAction = function(name, isOpen) … end     -- in scripts
//
// The player can't spin while the dialog is open. The template's own cards come first, followed by the cards that the
// sub-strategies add. A PaytableButtonStrategy can open the paytable, too.
#include "slots/controls/elements/UIElementHideableStrategy.h"
#include "slots/screens/SliderDialog.h"
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2::Strategies {

class APaytableDialogSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<APaytableDialogSubStrategy>& type);
    virtual Routine AddCards(Handle<SliderDialog> dialog) = 0; // the player may close the dialog in the meantime
};

class PaytableDialogStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PaytableDialogStrategy>& type);

    Routine ShowPaytable(); // does nothing while the dialog is open
    Routine ClosePaytable();
    Routine WaitUntilClosed(); // pauses automatic spins while the dialog hides the reels and the stop button

private:
    void Prepare(Dialog& dialog);
    void Handle_Closing();
    void OnCardChanged(int32_t card);
    const WeakAction<int32_t> _onCardChanged{this, &PaytableDialogStrategy::OnCardChanged};
    void CallDialogAction(bool isOpen) const;

    std::vector<Handle<APaytableDialogSubStrategy>> SubStrategies;
    std::string BundleName, PathName;
    bool EnableSlide = true, UseDialogMask = true;
    std::string OpenDialogSoundName, CancelDialogSoundName, SlideToPreviousPageSoundName, SlideToNextPageSoundName;

    Ref<LuaValue> OnPaytableDialogAction;           // called when the dialog opens, and once or twice when it closes
    Handle<ZodaDerira2::SliderDialog> SliderDialog; // the open dialog, for scripts
    Handle<Dialog> _dialog;
    bool _isOpen = false; // also true while the dialog is loading
    int32_t _card = 0;
};

// Turns an object in the machine's art into a button that opens the paytable.
class PaytableButtonStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PaytableButtonStrategy>& type);

    void Init();
    void Enable(const Words& words); // anything but "true" disables the button

private:
    void ButtonPressed(Ref<BaseButton>);

    Handle<SceneObject> PaytableButtonObject;
    Handle<BaseButton> PaytableButtonComponent; // the button on that object; null before Init
    Handle<PaytableDialogStrategy> PaytableDialog;
    Handle<UIElementHideableStrategy> UIControls; // slides away when the button is pressed
};

} // namespace ZodaDerira2::Strategies
