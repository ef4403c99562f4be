#include "slots/wins/PaytableDialogStrategy.h"

#include "slots/scene/SceneObjects.h"
#include "slots/strategies/InTurn.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(APaytableDialogSubStrategy, AViewStrategy, (), ())

// The layout keys are ignored, because the template defines the positions of its cards.
QZ_STRATEGY(PaytableDialogStrategy, AViewStrategy,
            (SubStrategies, BundleName, PathName, EnableSlide, UseDialogMask, OpenDialogSoundName,
             CancelDialogSoundName, SlideToPreviousPageSoundName, SlideToNextPageSoundName, OnPaytableDialogAction,
             SliderDialog),
            (ShowPaytable, ClosePaytable, WaitUntilClosed), "UIPath", "CardXOffset", "HideLeftRightButtons")
QZ_STRATEGY(PaytableButtonStrategy, AViewStrategy,
            (PaytableButtonObject, PaytableButtonComponent, PaytableDialog, UIControls), (Init, Enable), "CameraObject",
            "RayCastDepth")

Routine PaytableDialogStrategy::ShowPaytable() {
    if (std::exchange(_isOpen, true)) co_return;
    DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);
    PlaySound(OpenDialogSoundName);
    Handle<Dialog> dialog;
    co_await ShowDialog(Game(), BundleName, PathName, dialog);
    if (!_isOpen || _dialog) { // closed, and perhaps opened again, while the dialog was loading
        if (dialog) GetWorld().Destroy(dialog->Owner());
        co_return;
    }
    _dialog = dialog;
    if (!_dialog) {
        _isOpen = false;
        DispatchEvent(CoreEvents::UNLOCK_UI_CONTROLS);
        co_return;
    }
    Prepare(*_dialog);
    CallDialogAction(true);
    co_await NextFrame();
}

void PaytableDialogStrategy::Prepare(Dialog& dialog) {
    Game().BILogger->LogPayTableDialog();
    dialog.OnClosing = [self = Handle<PaytableDialogStrategy>(this)] {
        if (self) self->Handle_Closing();
    };
    if (UseDialogMask && dialog.Body())
        dialog.StartRoutine([](SlotGame& game, Handle<SceneObject> body) -> Routine {
            Ref<SceneObject> mask;
            co_await BuildSceneObject(game, "_common/zodaderira2", "Prefabs/DialogMask", mask,
                                      {.parent = body.Get(), .offset = {0, 0, -25}});
        }(Game(), dialog.Body()));
    SliderDialog = dynamic_cast<ZodaDerira2::SliderDialog*>(&dialog);
    if (!SliderDialog) return;
    SliderDialog->SetAllowSliding(EnableSlide);
    _card = SliderDialog->CardIndex();
    SliderDialog->CardChanged().Add(_onCardChanged);
    StartRoutine(InTurn(SubStrategies, &APaytableDialogSubStrategy::AddCards, SliderDialog));
}

void PaytableDialogStrategy::OnCardChanged(int32_t card) {
    const int32_t before = std::exchange(_card, card);
    if (card != before) PlaySound(card < before ? SlideToPreviousPageSoundName : SlideToNextPageSoundName);
}

void PaytableDialogStrategy::Handle_Closing() {
    _isOpen = false;
    _dialog = {};
    if (SliderDialog) SliderDialog->CardChanged().Remove(_onCardChanged);
    PlaySound(CancelDialogSoundName);
    CallDialogAction(false);
}

Routine PaytableDialogStrategy::ClosePaytable() {
    DispatchEvent(CoreEvents::UNLOCK_UI_CONTROLS);
    _isOpen = false;
    if (const auto dialog = std::exchange(_dialog, {})) dialog->Close();
    CallDialogAction(false);
    co_await NextFrame();
}

Routine PaytableDialogStrategy::WaitUntilClosed() {
    while (_isOpen) co_await NextFrame();
}

void PaytableDialogStrategy::CallDialogAction(bool isOpen) const {
    if (OnPaytableDialogAction) OnPaytableDialogAction->Call({Owner().Name, isOpen});
}

void PaytableButtonStrategy::Init() {
    if (!PaytableButtonObject || PaytableButtonComponent) return;
    auto* button = PaytableButtonObject->Get<BaseButton>(); // may exist from an earlier stage
    PaytableButtonComponent = button ? button : &PaytableButtonObject->Add<BaseButton>();
    PaytableButtonComponent->SetButtonEnabled(true);
    PaytableButtonComponent->ButtonPressedEvent.Add({this, &PaytableButtonStrategy::ButtonPressed});
}

void PaytableButtonStrategy::ButtonPressed(Ref<BaseButton>) {
    if (PaytableDialog) StartRoutine(PaytableDialog->ShowPaytable());
    if (UIControls) StartRoutine(UIControls->Hide());
}

void PaytableButtonStrategy::Enable(const Words& words) {
    if (PaytableButtonComponent && !words.empty()) PaytableButtonComponent->SetButtonEnabled(Word(words, 0, false));
}

} // namespace ZodaDerira2::Strategies
