#pragma once
// The player's own pages: the wallet, the account, and the celebration of a purchase.
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/store/ViewState.h"
#include "loyalty/views/StorePage.h"

namespace Orvenna {

class AwardControllerWallet : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerWallet>& type);
    Ref<SceneObject> _awardWalletCellTemplate, _awardWalletSectionTemplate;
    Ref<SceneObject> _walletHeaderTemplate; // contains the buttons for Wallet and History
    Ref<SceneObject> _emptyMessage;

    void BindAwards(const Ref<WalletResponse>& wallet, AwardsView view); // `view` is Wallet or History

private:
    void BindSection(const WalletLane& lane);
};

class AwardControllerAccountInfo : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerAccountInfo>& type);
    Ref<SceneObject> _settingsViewTemplate;

    void BindAccountInfo(const Ref<AwardsAccountInfo>& account);
};

// The form on the account page. It is read-only until the player presses the edit button.
class AwardsSettingsView : public Component {
public:
    static void Describe(DescriptionOf<AwardsSettingsView>& type);
    Handle<SceneObject> _viewPanel, _editPanel;

    void Created() override;
    void Bind(const Ref<AwardsAccountInfo>& account);

private:
    void SetEditing(bool isEditing);
    Routine UpdateAccountInfo();

    Ref<AwardsAccountInfo> _account;
};

class AwardControllerCelebration : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerCelebration>& type);
    Ref<SceneObject> _awardCelebrationTemplate;

    void BindAwards(const Ref<Award>& award);
};

} // namespace Orvenna
