#include "loyalty/views/StoreDialog.h"

#include "engine/ui/DescribeComponent.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/store/ViewManager.h"
#include "loyalty/views/WebLinks.h"

namespace Orvenna {

QZ_COMPONENT(StoreDialog, Component)
QZ_COMPONENT(AwardControllerDialog, StoreDialog, _titleLabel, _bodyLabel, _actionLabel, _scrollRect)

void StoreDialog::Created() {
    OnPress(Owner(), StoreButtonKind::Dismiss, {this, [](StoreDialog& self) { self.HandleBackButtonPressed(); }});
}

bool StoreDialog::HandleBackButtonPressed() {
    if (!IsOpen()) return false;
    Report("back");
    Close();
    return true;
}

// If the dialog is already open, earlier callers also wait until the new content is closed.
Task<> StoreDialog::Open() {
    if (!_closed) _closed.emplace();
    Owner().SetActive(true);
    Report("view");
    return _closed->GetTask();
}

void StoreDialog::Close() {
    Owner().SetActive(false);
    if (const auto closed = std::exchange(_closed, std::nullopt)) closed->SetResult();
}

void StoreDialog::Report(const std::string& event) const {
    const Ref<Award> award = ReportedAward();
    Owner().GetAbove<AwardsStoreViewManager>()->Report("Dialog", Subject(), event, award ? award->OfferIDString() : "",
                                                       award.Get());
}

Task<> AwardControllerDialog::Display(AwardsDialog content) {
    _title = content.Title;
    if (_titleLabel) _titleLabel->_text = content.Title; // all labels are optional
    if (_bodyLabel) {
        _bodyLabel->_text = FormatLinks(content.Body);
        if (!_bodyLabel->Owner().Get<InlineLinkDetection>()) _bodyLabel->Owner().Add<InlineLinkDetection>();
    }
    if (_actionLabel) _actionLabel->_text = content.Action;
    const Task<> closed = Open();
    if (_scrollRect) _scrollRect->SetNormalized({0, 1});
    return closed;
}

} // namespace Orvenna
