#include "loyalty/views/PlayerPages.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "loyalty/elements/AccountInput.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/elements/StoreElement.h"
#include "loyalty/store/ViewManager.h"
#include "loyalty/views/LanesPage.h"

namespace Orvenna {

QZ_COMPONENT(AwardControllerWallet, AwardsViewController, _awardWalletCellTemplate, _awardWalletSectionTemplate,
             _walletHeaderTemplate, _emptyMessage)
QZ_COMPONENT(AwardControllerAccountInfo, AwardsViewController, _settingsViewTemplate)
QZ_COMPONENT(AwardsSettingsView, Component, _viewPanel, _editPanel)
QZ_COMPONENT(AwardControllerCelebration, AwardsViewController, _awardCelebrationTemplate)

static void OpenOnPress(SceneObject& page, StoreButtonKind kind, AwardsStoreViewManager& store, AwardsView view) {
    OnPress(page, kind, {&store, [view](AwardsStoreViewManager& s) { s.NavigationClicked(view); }});
}

void AwardControllerWallet::BindAwards(const Ref<WalletResponse>& wallet, AwardsView view) {
    Clear();
    SceneObject& header = Make(_walletHeaderTemplate, *_scrollContent);
    OpenOnPress(header, StoreButtonKind::Available, Store(), AwardsView::Wallet);
    OpenOnPress(header, StoreButtonKind::History, Store(), AwardsView::History);
    SetInteractable(header, StoreButtonKind::Available, view != AwardsView::Wallet);
    SetInteractable(header, StoreButtonKind::History, view != AwardsView::History);

    const std::vector<Ref<WalletLane>>& lanes = view == AwardsView::History ? wallet->History : wallet->Available;
    for (const Ref<WalletLane>& lane : lanes)
        if (lane && !lane->AwardsOwned.empty()) BindSection(*lane);
    if (!lanes.empty()) return;
    Label* message = Make(_emptyMessage, *_scrollContent).GetBelow<Label>();
    if (message && !wallet->Message.empty()) message->_text = wallet->Message;
}

void AwardControllerWallet::BindSection(const WalletLane& data) {
    SceneObject& object = Make(_awardWalletSectionTemplate, *_scrollContent);
    BindElements(object, data.Meta.Get());
    AwardsLaneView& lane = *object.Get<AwardsLaneView>();
    lane.ShowEndCapIfLong(data.AwardsOwned.size());
    for (const Ref<AwardOwned>& award : data.AwardsOwned) {
        if (!award) continue;
        SceneObject& cell = lane.Add(_awardWalletCellTemplate);
        BindElements(cell, award.Get());
        OnPress(cell, StoreButtonKind::Select, {&Store(), [award](AwardsStoreViewManager& store) {
                                                    store.LoadView(AwardsView::WalletDetails,
                                                                   std::to_string(award->TransactionID));
                                                }});
    }
}

void AwardControllerAccountInfo::BindAccountInfo(const Ref<AwardsAccountInfo>& account) {
    Clear();
    Make(_settingsViewTemplate, *_scrollContent).Get<AwardsSettingsView>()->Bind(account);
}

void AwardsSettingsView::Created() {
    OnPress(Owner(), StoreButtonKind::Edit, {this, [](AwardsSettingsView& self) { self.SetEditing(true); }});
    OnPress(Owner(), StoreButtonKind::Save,
            {this, [](AwardsSettingsView& self) { self.StartRoutine(self.UpdateAccountInfo()); }});
}

void AwardsSettingsView::Bind(const Ref<AwardsAccountInfo>& account) {
    _account = account;
    BindElements(Owner(), account.Get());
    BindInputs(Owner(), account);
    SetEditing(false);
}

void AwardsSettingsView::SetEditing(bool isEditing) {
    _viewPanel->SetActive(!isEditing);
    _editPanel->SetActive(isEditing);
}

// Saves the player's changes. If the service rejects them, they stay in the form.
Routine AwardsSettingsView::UpdateAccountInfo() {
    AwardsStoreViewManager& store = *Owner().GetAbove<AwardsStoreViewManager>();
    if (const Ref<AwardsAccountInfo> saved = co_await store.UpdateAccountInfoClicked(_account)) Bind(saved);
}

void AwardControllerCelebration::BindAwards(const Ref<Award>& award) {
    Clear();
    SceneObject& page = Make(_awardCelebrationTemplate, *_scrollContent);
    BindElements(page, award.Get());
    OpenOnPress(page, StoreButtonKind::Available, Store(), AwardsView::Wallet);
    OpenOnPress(page, StoreButtonKind::Home, Store(), AwardsView::Home);
}

} // namespace Orvenna
