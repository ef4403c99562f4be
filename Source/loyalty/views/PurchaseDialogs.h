#pragma once
// The steps to buy an award: the player accepts the terms, enters the details that the award requires, and buys.
//
//     confirmation->Ask(award, account);
#include "engine/ui/Toggle.h"
#include "loyalty/views/StoreDialog.h"

namespace Orvenna {

class AccountInput;

class AwardPurchaseConfirmationControllerDialog : public StoreDialog {
public:
    static void Describe(DescriptionOf<AwardPurchaseConfirmationControllerDialog>& type);
    Handle<Toggle> _checkMark; // nothing is bought without it

    void Ask(const Ref<Award>& award, const Ref<AwardsAccountInfo>& account);
    void Created() override;
    void Disabled() override;

private:
    void TermsToggleChanged(bool isAcknowledged);
    Routine AwardFinalizePurchaseClicked();
    std::string Subject() const override { return "Purchase"; }
    Ref<Award> About() const override { return _award; }

    Ref<Award> _award;
    Ref<AwardsAccountInfo> _account;
};

class AwardAdditonalInfoControllerDialog : public StoreDialog {
public:
    static void Describe(DescriptionOf<AwardAdditonalInfoControllerDialog>& type);
    Handle<SceneObject> _emailPanel, _addressPanel; // only those that the award needs are shown

    Task<> Ask(const Ref<Award>& award, const Ref<AwardsAccountInfo>& account);
    void Created() override;

private:
    AccountInput* FindMissing() const;
    void SaveAccountInfoClicked();
    std::string Subject() const override { return "Info"; }
    Ref<Award> About() const override { return _award; }

    Ref<Award> _award;
    Ref<AwardsAccountInfo> _account;
};

} // namespace Orvenna
