#include "features/store/StoreDialogs.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"
#include "features/store/StoreDataProvider.h"

namespace Brackwen::Client {

static constexpr float cDropSeconds = 0.225f, cShimmerSeconds = 1; // until the box lands, and then until it shimmers

QZ_COMPONENT(StorePurchaseConfirmationDialog, BrackwenStackedPanel)

void StorePurchaseConfirmationDialog::Show() {
    BrackwenStackedPanel::Show();
    _actions.On(_uiActionReg, "close_confirm_purchase", this,
                [](StorePurchaseConfirmationDialog& self, const Value& receipt) {
                    if (!self.AreActionsComplete()) self.OnConfirmed(receipt);
                });
}

void StorePurchaseConfirmationDialog::Hide() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::Hide();
}

void StorePurchaseConfirmationDialog::OnConfirmed(const Value& receipt) {
    CloseWithoutAction();
    _uiActionReg->TryTriggerAction("open_prize_box_reward", receipt);
}

void StorePrizePurchaseConfirmationDialog::Describe(DescriptionOf<StorePrizePurchaseConfirmationDialog>& type) {
    using Self = StorePrizePurchaseConfirmationDialog;
    type.Base<StorePurchaseConfirmationDialog>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Box, Collect, TapToOpen, Open, Asking, Waiting)
    type.Injects(&Self::_audio);
}

void StorePrizePurchaseConfirmationDialog::ShowQuestion(bool isAsking) {
    if (Asking) Asking->SetActive(isAsking);
    if (Waiting) Waiting->SetActive(!isAsking);
}

void StorePrizePurchaseConfirmationDialog::Show() {
    _receipt.reset();
    _isOpening = false;
    ShowQuestion(true);
    StorePurchaseConfirmationDialog::Show();
    _actions.On(_uiActionReg, "purchase_confirm_tap_to_open", this, &StorePrizePurchaseConfirmationDialog::OnTap);
    _actions.On(_uiActionReg, "exit_store_view", this,
                [](StorePrizePurchaseConfirmationDialog& self) { self.CloseWithoutAction(); });
}

// Shows the rewards even if the player hasn't opened the box, for example when another page opens. If another dialog
// covers this one after the purchase, this dialog closes instead of returning later.
void StorePrizePurchaseConfirmationDialog::Hide() {
    const auto receipt = std::exchange(_receipt, {});
    if (receipt && !AreActionsComplete())
        CloseWithoutAction();
    else
        StorePurchaseConfirmationDialog::Hide();
    if (receipt) _uiActionReg->TryTriggerAction("open_prize_box_reward", *receipt);
}

// Cancels the purchase. If the player has already bought the box, skips its opening and shows the rewards.
void StorePrizePurchaseConfirmationDialog::OnBackButtonPressed() {
    if (_isOpening) return; // the rewards are shown in a moment
    if (_receipt)
        StorePurchaseConfirmationDialog::OnConfirmed(*std::exchange(_receipt, {}));
    else
        StorePurchaseConfirmationDialog::OnBackButtonPressed();
}

void StorePrizePurchaseConfirmationDialog::OnConfirmed(const Value& receipt) {
    const ActionParams params = receipt.Is<ActionParams>() ? receipt.As<ActionParams>() : ActionParams();
    const bool isBought = !params.empty() && params.front().Is<bool>() && params.front().As<bool>();
    if (!isBought || !Box) return StorePurchaseConfirmationDialog::OnConfirmed(receipt);
    _receipt = receipt;
    ShowQuestion(false);
    _audio->PostEvent("Play_ui_box_jumps_out_of_ui");
    Box->Wrap = Engine::TimelineWrap::None;
    Box->Play(Collect);
    const auto callIfUnopened = [this](float seconds, const std::function<void()>& call) {
        GetWorld().Animations.CallLater(this, seconds, [this, call] {
            if (_receipt && !_isOpening && Box) call();
        });
    };
    callIfUnopened(Collect ? Collect->Length : 0, [this] {
        Box->Wrap = Engine::TimelineWrap::Loop;
        Box->Play(TapToOpen);
    });
    callIfUnopened(cDropSeconds, [this] { _audio->PostEvent("Play_ui_box_drop"); });
    callIfUnopened(cDropSeconds + cShimmerSeconds, [this] { _shimmer = _audio->PostEvent("Play_ui_box_shimmer"); });
}

void StorePrizePurchaseConfirmationDialog::OnTap() {
    if (!_receipt || std::exchange(_isOpening, true)) return;
    _audio->StopPlayingID(std::exchange(_shimmer, 0));
    Box->Wrap = Engine::TimelineWrap::None;
    Box->Play(Open);
    const auto store = _dataProvidingService->GetDataProvider<StoreDataProvider>();
    if (const std::string sound = store ? store->StoreData->ShopItemToConfirm->SfxClaimEvent() : ""; !sound.empty())
        _audio->PostEvent(sound);
    GetWorld().Animations.CallLater(this, DELAY_OPEN_PRIZE_AWARD_PANEL, [this] {
        if (const auto receipt = std::exchange(_receipt, {})) StorePurchaseConfirmationDialog::OnConfirmed(*receipt);
    });
}

} // namespace Brackwen::Client
