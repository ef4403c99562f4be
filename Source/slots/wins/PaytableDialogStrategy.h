#pragma once
// Opens the paytable: cards side by side, which say what symbols pay and where the lines run.
//
//     "Paytable": {"Type": "PaytableDialogStrategy", "Strategies": {"SubStrategies": ["LineCards"]},
//                  "MetaData": {"BundleName": "_common/zodaderira2", "PathName": "Prefabs/Paytable/Paytable"}}
//     "Bet": {"Strategies": {"PaytableDialog": "Paytable"}}              its help button opens it;
//     "wait Paytable ShowPaytable"                                       so do sequences, and a PaytableButtonStrategy
//
// The player can't spin while the dialog is open. Cards of the template come first, then those that the sub-strategies
// add.
#include "slots/controls/elements/UIElementHideableStrategy.h"
#include "slots/screens/SliderDialog.h"

namespace ZodaDerira2::Strategies {

class APaytableDialogSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<APaytableDialogSubStrategy>& type);
    virtual Routine AddCards(Handle<SliderDialog> dialog) = 0; // the player may close it in the meantime
};

using PaytableDialogStrategyAction = Delegate<void(const std::string& strategyName, bool opened)>;

class PaytableDialogStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PaytableDialogStrategy>& type);

    Routine ShowPaytable(); // no effect while it is open
    Routine ClosePaytable();
    Routine WaitUntilClosed(); // for automatic spins: the player sees neither the reels nor the button that ends them

    PaytableDialogStrategyAction OnPaytableDialogAction; // called when it opens, and once or twice when it closes

private:
    void Prepare(Dialog& dialog);
    void Handle_Closing();
    void OnCardChanged(int32_t card);
    const WeakAction<int32_t> _onCardChanged{this, &PaytableDialogStrategy::OnCardChanged};
    void Tell(bool isOpen) const;

    std::vector<Handle<APaytableDialogSubStrategy>> SubStrategies;
    std::string BundleName, PathName;
    bool EnableSlide = true, UseDialogMask = true;
    std::string OpenDialogSoundName, CancelDialogSoundName, SlideToPreviousPageSoundName, SlideToNextPageSoundName;

    Handle<ZodaDerira2::SliderDialog> SliderDialog; // the open dialog, for scripts
    Handle<Dialog> _dialog;
    bool _isOpen = false; // also true while it opens
    int32_t _card = 0;
};

// Makes an object of the machine's art the button that opens the paytable.
class PaytableButtonStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PaytableButtonStrategy>& type);

    void Init();
    void Enable(const Words& words); // anything but "true" disables the button

private:
    void ButtonPressed(Ref<BaseButton>);

    Handle<SceneObject> PaytableButtonObject;
    Handle<BaseButton> PaytableButtonComponent; // the button on that object, from Init on
    Handle<PaytableDialogStrategy> PaytableDialog;
    Handle<UIElementHideableStrategy> UIControls; // slides away when the button is pressed
};

} // namespace ZodaDerira2::Strategies
