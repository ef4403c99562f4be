#include "loyalty/views/DetailPage.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/elements/StoreElement.h"
#include "loyalty/store/ViewManager.h"
#include "loyalty/views/StoreDialog.h"
#include "loyalty/views/WebLinks.h"

namespace Orvenna {

QZ_COMPONENT(AwardControllerDetail, AwardsViewController, _awardDetailTemplate, _awardOwnedDetailTemplate, _link,
             _popout)

void AwardControllerDetail::BindAwardDetailView(const Ref<AwardDetail>& award) {
    SceneObject& page = MakeAwardDetail(_awardDetailTemplate, *award);
    const std::optional<double> balance = Store().User()->Loyalty;
    SetInteractable(page, StoreButtonKind::Buy, award->Quantity != 0 && (!balance || award->Price <= *balance));
    OnPress(page, StoreButtonKind::Buy,
            {&Store(), [award](AwardsStoreViewManager& store) { store.LoadViewCached(AwardsView::Purchase, award); }});
}

void AwardControllerDetail::BindOwnedAwardDetailView(const Ref<AwardOwned>& award) {
    SceneObject& page = MakeAwardDetail(_awardOwnedDetailTemplate, *award);
    SetInteractable(page, StoreButtonKind::Cancel, award->UserCanCancel);
    OnPress(page, StoreButtonKind::Cancel,
            {&Store(), [award](AwardsStoreViewManager& store) {
                 store.StartRoutine(store.ConfirmCancelAwardClicked(award->TransactionID));
             }});
}

SceneObject& AwardControllerDetail::MakeAwardDetail(const Ref<SceneObject>& pageTemplate, const AwardDetail& award) {
    Clear();
    SceneObject& page = Make(pageTemplate, *_scrollContent);
    BindElements(page, &award);
    for (const Ref<AwardPopout>& popout : award.Popouts) {
        if (!popout) continue;
        SceneObject& row = Make(_popout, *_scrollContent);
        BindElements(row, popout.Get());
        OnPress(row, StoreButtonKind::Select,
                {&Store(), [popout](AwardsStoreViewManager& store) {
                     static_cast<void>(store._popout->Display({popout->Title, popout->Body}));
                 }});
    }
    for (const Ref<AwardLink>& link : award.Links) {
        if (!link) continue;
        SceneObject& row = Make(_link, *_scrollContent);
        BindElements(row, link.Get());
        if (link->URL.empty()) { // without a URL, only the link's texts are shown
            row.Get<Image>()->SetEnabled(false);
            row.Get<Button>()->SetEnabled(false);
        }
        OnPress(row, StoreButtonKind::Select, {this, [link](AwardControllerDetail&) { OpenURL(link->URL); }});
    }
    return page;
}

} // namespace Orvenna
