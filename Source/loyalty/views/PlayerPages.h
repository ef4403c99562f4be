#pragma once
// What is the player's own: the awards that he has, his account, and the moment after a purchase.
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/store/ViewState.h"
#include "loyalty/views/StorePage.h"

namespace Orvenna {

class AwardControllerWallet : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerWallet>& type);
    Ref<SceneObject> _awardWalletCellTemplate, _awardWalletSectionTemplate;
    Ref<SceneObject> _walletHeaderTemplate; // leads from one list to the other
    Ref<SceneObject> _emptyMessage;

    void BindAwards(const Ref<WalletResponse>& wallet, AwardsView view); // Wallet or History

private:
    void BindSection(const WalletLane& lane);
};

class AwardControllerAccountInfo : public AwardsViewController {
public:
    static void Describe(DescriptionOf<AwardControllerAccountInfo>& type);
    Ref<SceneObject> _settingsViewTemplate;

    void BindAccountInfo(const Ref<AwardsAccountInfo>& account);
};

// The form of that page: first it shows the account, then the player may write.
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
