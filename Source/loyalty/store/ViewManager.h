#pragma once
// Controls the store: which view is shown, where the way back leads, and what happens when the player buys, cancels or
// leaves. It sits at the root of the store's template, beside the components that show the views.
//
//     const std::optional<AwardsViewState> last = co_await manager.Open(store, user, "");     // until it has closed
//     manager.LoadView(AwardsView::Details, award->OfferText());
#include "engine/ui/Label.h"
#include "loyalty/store/Tessorin.h"
#include "loyalty/views/ImageCache.h"

namespace Orvenna {

class AwardControllerAccountInfo;
class AwardControllerCelebration;
class AwardControllerDetail;
class AwardControllerWallet;
class AwardSectionScrollView;
class AwardControllerDialog;
class AwardPurchaseConfirmationControllerDialog;
class AwardAdditonalInfoControllerDialog;
class StoreDialog;

class AwardsStoreViewManager : public Component {
public:
    static void Describe(DescriptionOf<AwardsStoreViewManager>& type);
    Handle<SceneObject> _backButton;
    Handle<Label> _backButtonLabel;
    Handle<AwardSectionScrollView> _sections;
    Handle<AwardControllerDetail> _detail;
    Handle<AwardControllerWallet> _wallet;
    Handle<AwardControllerAccountInfo> _accountInfo;
    Handle<AwardControllerCelebration> _celebration;
    // When the player goes back, the first open dialog of these is closed.
    Handle<AwardControllerDialog> _dialog, _popout;
    Handle<AwardAdditonalInfoControllerDialog> _additionalInfo;
    Handle<AwardPurchaseConfirmationControllerDialog> _confirmation;

    Task<std::optional<AwardsViewState>> Open(const Ref<Tessorin>& store, const Ref<AwardsUserContext>& user,
                                              std::string_view context);
    void Created() override;
    void Destroyed() override;

    const Ref<AwardsUserContext>& User() const noexcept { return _user; }
    Ref<AwardsImageCache> Pictures;

    // Requests a view, which is shown once the service has sent its content. Does nothing if that kind of view is shown
    // already.
    void LoadView(AwardsView view, std::string id = {});
    void LoadViewCached(AwardsView view, const Ref<Award>& award); // opens the award's purchase, or its celebration
    void SectionClicked(std::string_view view, const std::string& id);
    void NavigationClicked(AwardsView view); // also forgets the views before it
    void BackButtonClicked();
    void CloseButtonClicked();

    // Does nothing while another purchase is in progress.
    void ConfirmPurchaseAwardClicked(const Ref<Award>& award, const Ref<AwardsAccountInfo>& account);
    Routine ConfirmCancelAwardClicked(int32_t transactionID);
    Task<Ref<AwardsAccountInfo>> UpdateAccountInfoClicked(Ref<AwardsAccountInfo> account);

    void Report(const std::string& st2, const std::string& st3, const std::string& n, const std::string& v,
                const Award* award = nullptr) const;

private:
    bool IsAt(AwardsView view) const;
    Routine ShowViews();
    Task<bool> Show(AwardsViewState view);
    Task<bool> ShowPurchase(Ref<Award> award);
    bool IsBuying() const { return GetWorld().Routines.IsRunning(_purchase); }
    Routine Buy(Ref<Award> award, Ref<AwardsAccountInfo> account);
    void Enter(const AwardsViewState& view);
    Routine UpdateLoyalty();

    template<class T> Task<T> WhileOpen(Task<T> answer) const;
    // Returns the record. If the service refused or sent a message, a dialog shows that, and the result is null.
    template<class T> Task<Ref<T>> ProcessResponse(Task<UniResponse<T>> answer);
    Task<bool> Accept(int64_t code, Ref<ResponseModel> record);
    template<class T, class Page, class... More>
    Task<bool> Fill(Task<UniResponse<T>> answer, Handle<Page> page, void (Page::*bind)(const Ref<T>&, More...),
                    More... more);

    std::vector<StoreDialog*> Dialogs() const;
    void Close(AwardsViewState last, AwardsStoreCloseReason reason);
    void ReportHere(const std::string& event, bool hasValue = true, const Award* award = nullptr) const;

    Ref<Tessorin> _store;
    Ref<AwardsUserContext> _user;
    std::vector<AwardsViewState> _viewStack;
    std::optional<AwardsViewState> _currentView, _nextView;
    bool _isShowing = false, _isGoingBack = false;
    RoutineId _purchase;
    std::optional<int32_t> _cancelledTransaction; // the id of the last purchase that was cancelled
    Ref<Award> _cachedAward;                      // the award that the player is about to buy, or has just bought
    TaskCompletionSource<std::optional<AwardsViewState>> _closed;
};

} // namespace Orvenna
