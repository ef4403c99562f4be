#pragma once
// The dialogs for buying an award. The player accepts the terms, and then enters the details that the award requires.
//
//     confirmation->OpenFor(award, account);
#include "engine/ui/Toggle.h"
#include "loyalty/views/StoreDialog.h"

namespace Orvenna {

class AccountInput;

class AwardPurchaseConfirmationControllerDialog : public StoreDialog {
public:
    static void Describe(DescriptionOf<AwardPurchaseConfirmationControllerDialog>& type);
    Handle<Toggle> _checkMark; // accepts the terms; required for the purchase

    void OpenFor(const Ref<Award>& award, const Ref<AwardsAccountInfo>& account);
    void Created() override;
    void Disabled() override;

private:
    void TermsToggleChanged(bool isAcknowledged);
    Routine AwardFinalizePurchaseClicked();
    std::string Subject() const override { return "Purchase"; }
    Ref<Award> ReportedAward() const override { return _award; }

    Ref<Award> _award;
    Ref<AwardsAccountInfo> _account;
};

class AwardAdditonalInfoControllerDialog : public StoreDialog {
public:
    static void Describe(DescriptionOf<AwardAdditonalInfoControllerDialog>& type);
    Handle<SceneObject> _emailPanel, _addressPanel; // only visible if the award requires these details

    Task<> OpenFor(const Ref<Award>& award, const Ref<AwardsAccountInfo>& account);
    void Created() override;

private:
    AccountInput* FindMissing() const;
    void SaveAccountInfoClicked();
    std::string Subject() const override { return "Info"; }
    Ref<Award> ReportedAward() const override { return _award; }

    Ref<Award> _award;
    Ref<AwardsAccountInfo> _account;
};

} // namespace Orvenna
