#include "loyalty/views/PurchaseDialogs.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "loyalty/elements/AccountInput.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/elements/StoreElement.h"
#include "loyalty/store/ViewManager.h"
#include "runtime/text/Strings.h"

namespace Orvenna {

QZ_COMPONENT(AwardPurchaseConfirmationControllerDialog, StoreDialog, _checkMark)
QZ_COMPONENT(AwardAdditonalInfoControllerDialog, StoreDialog, _emailPanel, _addressPanel)

void AwardPurchaseConfirmationControllerDialog::Created() {
    StoreDialog::Created();
    _checkMark->Changed.Add({this, &AwardPurchaseConfirmationControllerDialog::TermsToggleChanged});
    OnPress(Owner(), StoreButtonKind::Buy, {this, [](AwardPurchaseConfirmationControllerDialog& self) {
                                                self.StartRoutine(self.AwardFinalizePurchaseClicked());
                                            }});
}

void AwardPurchaseConfirmationControllerDialog::OpenFor(const Ref<Award>& award,
                                                        const Ref<AwardsAccountInfo>& account) {
    _award = award;
    _account = account;
    BindElements(Owner(), award.Get());
    // If the dialog is already open, the player may have accepted the terms.
    SetInteractable(Owner(), StoreButtonKind::Buy, _checkMark->IsOn());
    static_cast<void>(Open());
}

void AwardPurchaseConfirmationControllerDialog::TermsToggleChanged(bool isAcknowledged) {
    SetInteractable(Owner(), StoreButtonKind::Buy, isAcknowledged);
    Report(isAcknowledged ? "terms_accepted" : "terms_unaccepted");
}

void AwardPurchaseConfirmationControllerDialog::Disabled() {
    _checkMark->SetSilently(false); // each award has its own terms
}

Routine AwardPurchaseConfirmationControllerDialog::AwardFinalizePurchaseClicked() {
    AwardsStoreViewManager& store = *Owner().GetAbove<AwardsStoreViewManager>();
    // The dialog for the required details completes the purchase itself, unless the player dismisses it.
    if (_award->RequiredInfo && _award->RequiredInfo->InfoRequired())
        co_await store._additionalInfo->OpenFor(_award, _account);
    else
        store.ConfirmPurchaseAwardClicked(_award, _account);
    Close();
}

void AwardAdditonalInfoControllerDialog::Created() {
    StoreDialog::Created();
    OnPress(Owner(), StoreButtonKind::Save, {this, &AwardAdditonalInfoControllerDialog::SaveAccountInfoClicked});
}

Task<> AwardAdditonalInfoControllerDialog::OpenFor(const Ref<Award>& award, const Ref<AwardsAccountInfo>& account) {
    _award = award;
    _account = account;
    account->RequiredInfo = award->RequiredInfo;
    const Task<> closed = Open();
    BindInputs(Owner(), account);
    _emailPanel->SetActive(award->RequiredInfo->Email);
    _addressPanel->SetActive(award->RequiredInfo->Address);
    return closed;
}

// Returns the first required field that is still empty, or null. Without these fields, the award can't be delivered.
AccountInput* AwardAdditonalInfoControllerDialog::FindMissing() const {
    for (AccountInput* input : Owner().GetAllBelow<AccountInput>()) {
        const bool isNeeded = input->_edits == "Email" || input->_edits == "Address" || input->_edits == "City";
        if (isNeeded && input->IsActive() && Trim(input->Owner().Get<InputField>()->Text()).empty()) return input;
    }
    return nullptr;
}

void AwardAdditonalInfoControllerDialog::SaveAccountInfoClicked() {
    if (const AccountInput* missing = FindMissing()) return Screen::Of(*this).Input.Select(&missing->Owner());
    AwardsStoreViewManager& store = *Owner().GetAbove<AwardsStoreViewManager>();
    store.ConfirmPurchaseAwardClicked(_award, _account);
    Close();
}

} // namespace Orvenna
