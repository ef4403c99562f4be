#pragma once
// Controls the store: the current view, the back button, purchases, cancellations, and closing the store. The component
// is attached to the root object of the store's template.
//
//     const std::optional<AwardsViewState> last = co_await manager.Open(store, user, ""); // until the store has closed
//     manager.LoadView(AwardsView::Details, award->OfferIDString());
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
    // The back button closes the first of these dialogs that is open.
    Handle<AwardControllerDialog> _dialog, _popout;
    Handle<AwardAdditonalInfoControllerDialog> _additionalInfo;
    Handle<AwardPurchaseConfirmationControllerDialog> _confirmation;

    Task<std::optional<AwardsViewState>> Open(const Ref<Tessorin>& store, const Ref<AwardsUserContext>& user,
                                              std::string_view context);
    void Created() override;
    void Destroyed() override;

    const Ref<AwardsUserContext>& User() const noexcept { return _user; }
    Ref<AwardsImageCache> Pictures;

    // Requests a view, and shows it once the service has sent its content. Does nothing if a view of the same kind is
    // already shown.
    void LoadView(AwardsView view, std::string id = {});
    void LoadViewCached(AwardsView view, const Ref<Award>& award); // `view` is Purchase or Celebrate
    void SectionClicked(std::string_view view, const std::string& id);
    void NavigationClicked(AwardsView view); // opens the view and clears the navigation history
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
    bool AcceptAnswer();
    Task<bool> Show(AwardsViewState view);
    Task<bool> ShowPurchase(Ref<Award> award);
    bool IsBuying() const { return GetWorld().Routines.IsRunning(_purchase); }
    Routine Buy(Ref<Award> award, Ref<AwardsAccountInfo> account);
    void FinishNavigation(const AwardsViewState& view);
    Routine UpdateLoyalty();

    template<class T> Task<T> WhileOpen(Task<T> answer) const;
    // Returns the record of the response, or null after showing a dialog with the service's error or message.
    template<class T> Task<Ref<T>> ProcessResponse(Task<UniResponse<T>> answer);
    Task<bool> CheckAnswer(int64_t code, Ref<ResponseModel> record);
    template<class T, class Page, class... More>
    Task<bool> Fill(Task<UniResponse<T>> answer, Handle<Page> page, void (Page::*bind)(const Ref<T>&, More...),
                    More... more);

    std::vector<StoreDialog*> Dialogs() const;
    void Close(AwardsViewState last, AwardsStoreCloseReason reason);
    void ReportInCurrentView(const std::string& event, bool hasValue = true, const Award* award = nullptr) const;

    Ref<Tessorin> _store;
    Ref<AwardsUserContext> _user;
    std::vector<AwardsViewState> _viewStack;
    std::optional<AwardsViewState> _currentView, _nextView;
    AwardsViewState _loadingView; // valid while a view is loading
    bool _isLoadingView = false, _isGoingBack = false;
    RoutineId _purchase;
    std::optional<int32_t> _cancelledTransaction; // id of the last cancelled purchase
    Ref<Award> _cachedAward;                      // award that the player is about to buy or has just bought
    TaskCompletionSource<std::optional<AwardsViewState>> _closed;
};

} // namespace Orvenna
