#include "loyalty/store/ViewManager.h"

#include "engine/ui/DescribeComponent.h"
#include "loyalty/elements/StoreButton.h"
#include "loyalty/elements/StoreElement.h"
#include "loyalty/store/Purchases.h"
#include "loyalty/views/DetailPage.h"
#include "loyalty/views/LanesPage.h"
#include "loyalty/views/PlayerPages.h"
#include "loyalty/views/PurchaseDialogs.h"

namespace Orvenna {

QZ_COMPONENT(AwardsStoreViewManager, Component, _backButton, _backButtonLabel, _sections, _detail, _wallet,
             _accountInfo, _celebration, _dialog, _popout, _additionalInfo, _confirmation)

void AwardsStoreViewManager::Created() {
    OnPress(Owner(), StoreButtonKind::Back, {this, &AwardsStoreViewManager::BackButtonClicked});
    OnPress(Owner(), StoreButtonKind::Close, {this, &AwardsStoreViewManager::CloseButtonClicked});
    const std::pair<StoreButtonKind, AwardsView> buttons[] = {{StoreButtonKind::Home, AwardsView::Home},
                                                              {StoreButtonKind::Available, AwardsView::Wallet},
                                                              {StoreButtonKind::Account, AwardsView::Info}};
    for (const auto& [kind, view] : buttons)
        OnPress(Owner(), kind, {this, [view](AwardsStoreViewManager& self) { self.NavigationClicked(view); }});
}

void AwardsStoreViewManager::Destroyed() { _closed.TrySetResult(std::nullopt); }

Task<std::optional<AwardsViewState>>
AwardsStoreViewManager::Open(const Ref<Tessorin>& store, const Ref<AwardsUserContext>& user, std::string_view context) {
    _store = store;
    _user = user;
    Pictures = New<AwardsImageCache>(store->Host.http, store->Settings.pictureFolder);
    StartRoutine(UpdateLoyalty());

    const AwardsViewState home{AwardsView::Home};
    const AwardsViewState first = context.empty() ? home : ReadViewState(context);
    if (!context.empty()) _viewStack.push_back(home);
    Report("Open", first.Name(), "open", context.empty() ? "" : first.Name());
    LoadView(first.View, first.ID);
    return _closed.GetTask();
}

// Returns whether the store shows the view. Returns false while another view is loading.
bool AwardsStoreViewManager::IsAt(AwardsView view) const {
    return !_isLoadingView && _currentView && _currentView->View == view;
}

void AwardsStoreViewManager::LoadView(AwardsView view, std::string id) {
    if (IsAt(view)) return;
    _nextView = AwardsViewState{view, std::move(id)};
    _store->OnNavigationStarted.Invoke(_currentView ? &*_currentView : nullptr, *_nextView);
    Report(_nextView->Name(), _nextView->ID, "click", _nextView->ID);
    if (_backButton) _backButton->SetActive(!_viewStack.empty());
    if (!std::exchange(_isLoadingView, true)) StartRoutine(ShowViews());
}

void AwardsStoreViewManager::LoadViewCached(AwardsView view, const Ref<Award>& award) {
    ReportInCurrentView("purchase_clicked", false, award.Get());
    _cachedAward = award;
    LoadView(view, award->OfferIDString());
}

void AwardsStoreViewManager::SectionClicked(std::string_view view, const std::string& id) {
    if (const std::optional<AwardsView> known = FindView(view, true))
        LoadView(*known, id);
    else
        QzLogger::LogError("Loyalty", "Failed to Parse Section Named: {0}", view);
}

void AwardsStoreViewManager::NavigationClicked(AwardsView view) {
    for (StoreDialog* dialog : Dialogs()) dialog->HandleBackButtonPressed();
    _viewStack.clear();
    if (!IsAt(view)) return LoadView(view);
    _viewStack.push_back(*_currentView); // the view stays open, and the next view's back button returns to it
    if (_backButton) _backButton->SetActive(false);
}

// Shows the requested views one after the other. If a view can't be shown, the previous one stays open. A view that is
// superseded while it is loading isn't shown.
Routine AwardsStoreViewManager::ShowViews() {
    while (_nextView) {
        const AwardsViewState view = _loadingView = *std::exchange(_nextView, std::nullopt);
        try {
            if (co_await Show(view)) FinishNavigation(view);
        } catch (const Exception& e) {
            QzLogger::LogError("Loyalty", "{0} can't be shown: {1}", view.Name(), e.Message());
        }
    }
    _isLoadingView = _isGoingBack = false;
}

// Called when the service has answered. Returns false if the player has requested another view in the meantime. If they
// have only requested the same view again, this answer is enough. Otherwise, the view would never appear while the
// player keeps tapping.
bool AwardsStoreViewManager::AcceptAnswer() {
    if (_nextView && _nextView->View == _loadingView.View && _nextView->ID == _loadingView.ID) _nextView.reset();
    return !_nextView;
}

void AwardsStoreViewManager::FinishNavigation(const AwardsViewState& view) {
    _store->OnNavigationFinished.Invoke(_currentView ? &*_currentView : nullptr, view);
    _currentView = view;
    _viewStack.push_back(view);
    Report(view.Name(), view.ID, "view", view.ID);
    if (_backButtonLabel)
        _backButtonLabel->_text = _viewStack.size() < 2 ? Translated("Back") : _viewStack.rbegin()[1].Title();
}

template<class T, class Page, class... More>
Task<bool> AwardsStoreViewManager::Fill(Task<UniResponse<T>> answer, Handle<Page> page,
                                        void (Page::*bind)(const Ref<T>&, More...), More... more) {
    const Ref<T> record = co_await ProcessResponse(answer);
    if (!AcceptAnswer() || !record) co_return false;
    ((*page).*bind)(record, more...);
    co_return true;
}

// Awaits the answer. Throws an OperationCanceledException if the player has closed the store in the meantime.
template<class T> Task<T> AwardsStoreViewManager::WhileOpen(Task<T> answer) const {
    T result = co_await answer;
    if (IsDestroyed()) throw OperationCanceledException();
    co_return result;
}

// Returns whether a page now shows the view. The current view stays open if there is nothing to show or if only a
// dialog opens.
Task<bool> AwardsStoreViewManager::Show(AwardsViewState view) {
    const AwardsService& awards = *_user->Awards;
    const DeviceProfile& device = _user->Network->DeviceProfile();
    switch (view.View) {
    case AwardsView::None:
    case AwardsView::Login: co_return false;
    case AwardsView::Saved: co_await ProcessResponse(awards.Saved()); co_return false; // no page shows saved awards
    case AwardsView::Home:
        co_return co_await Fill(awards.Home(co_await WhileOpen(device.DeviceLocation())), _sections,
                                &AwardSectionScrollView::BindSections);
    case AwardsView::Explore:
        co_return co_await Fill(awards.Explore(co_await WhileOpen(device.DeviceLocation())), _sections,
                                &AwardSectionScrollView::BindSections);
    case AwardsView::Wallet:
    case AwardsView::History: {
        const Ref<WalletResponse> wallet = co_await ProcessResponse(awards.OwnedAwards());
        if (!AcceptAnswer() || !wallet) co_return false;
        if (view.View == AwardsView::Wallet) _store->Host.purchases->Settle(*wallet); // the history hides new awards
        _wallet->BindAwards(wallet, view.View);
        co_return true;
    }
    case AwardsView::Details:
        if (view.ID.empty()) co_return false;
        co_return co_await Fill(awards.Award(view.ID), _detail, &AwardControllerDetail::BindAwardDetailView);
    case AwardsView::WalletDetails:
        if (view.ID.empty()) co_return false;
        co_return co_await Fill(awards.OwnedAward(view.ID), _detail, &AwardControllerDetail::BindOwnedAwardDetailView);
    case AwardsView::Info: {
        const Ref<AwardsAccountInfo> account = (co_await WhileOpen(awards.Info())).ParseResponse();
        if (!AcceptAnswer()) co_return false;
        if (!account)
            QzLogger::LogWarning("Loyalty", "User attempting to view account info, but no player data exists.");
        _accountInfo->BindAccountInfo(account ? account : New<AwardsAccountInfo>());
        co_return true;
    }
    case AwardsView::Purchase: co_return co_await ShowPurchase(_cachedAward);
    case AwardsView::Celebrate: {
        const Ref<Award> award = std::exchange(_cachedAward, nullptr);
        if (award) _celebration->BindAwards(award);
        co_return award != nullptr;
    }
    default:
        co_return co_await Fill(awards.SectionAwards(view.Name(), view.ID, co_await WhileOpen(device.DeviceLocation())),
                                _sections, &AwardSectionScrollView::BindSectionAwards);
    }
}

// Opens the purchase dialog on top of the current view. The dialog doesn't open while another purchase is in progress,
// or if the player has requested another view before the service responds.
Task<bool> AwardsStoreViewManager::ShowPurchase(Ref<Award> award) {
    if (!award || IsBuying()) co_return false;
    if (_user->Awards->AnonymousPlayer()) {
        ReportInCurrentView("auth_required", true, award.Get());
        Close(_currentView.value_or(AwardsViewState{AwardsView::Home}), AwardsStoreCloseReason::AuthenticationRequired);
        co_return false;
    }
    const Ref<AwardsAccountInfo> account = (co_await WhileOpen(_user->Awards->Info())).ParseResponse();
    if (!account) QzLogger::LogWarning("Loyalty", "User attempting to purchase without account Info.");
    if (!IsBuying() && AcceptAnswer()) _confirmation->OpenFor(award, account ? account : New<AwardsAccountInfo>());
    co_return false;
}

template<class T> Task<Ref<T>> AwardsStoreViewManager::ProcessResponse(Task<UniResponse<T>> answer) {
    const UniResponse<T> response = co_await WhileOpen(answer);
    const Ref<T> record = response.ParseResponse();
    // If an award can't be cancelled, the service gives the reason in a field of its own.
    if constexpr (std::is_same_v<T, CancelAwardResponse>)
        if (record && record->DisplayMessage.empty()) record->DisplayMessage = record->ErrorMessage;
    co_return co_await CheckAnswer(response.responseCode(), record) ? record : Ref<T>();
}

Task<bool> AwardsStoreViewManager::CheckAnswer(int64_t code, Ref<ResponseModel> record) {
    const bool isRefused = code == 0 || code > 399;
    if (isRefused || (record && !record->DisplayMessage.empty())) {
        co_await _dialog->Display(DialogFor(record.Get()));
        if (code == 0 || code == 401 || code == 404 || code >= 500) {
            const AwardsViewState last = _currentView.value_or(AwardsViewState{AwardsView::Home});
            Report(last.Name(), last.ID, "network_error", last.ID);
            Close(last, AwardsStoreCloseReason::NetworkError);
        }
        co_return false;
    }
    co_return record != nullptr;
}

std::vector<StoreDialog*> AwardsStoreViewManager::Dialogs() const {
    std::vector<StoreDialog*> dialogs;
    for (StoreDialog* dialog :
         std::initializer_list<StoreDialog*>{_dialog.Get(), _popout.Get(), _additionalInfo.Get(), _confirmation.Get()})
        if (dialog) dialogs.push_back(dialog);
    return dialogs;
}

void AwardsStoreViewManager::BackButtonClicked() {
    for (StoreDialog* dialog : Dialogs())
        if (dialog->HandleBackButtonPressed()) return;
    // If the player presses the back button again while the previous view is loading, the view before that one opens.
    if (_viewStack.size() < (_isGoingBack ? 1 : 2)) return CloseButtonClicked();
    ReportInCurrentView("back");
    if (!std::exchange(_isGoingBack, true)) _viewStack.pop_back();
    const AwardsViewState before = _viewStack.back();
    _viewStack.pop_back();
    LoadView(before.View, before.ID);
}

void AwardsStoreViewManager::CloseButtonClicked() {
    if (_currentView)
        ReportInCurrentView("close");
    else
        Report("Store", "", "close", "");
    Close({}, AwardsStoreCloseReason::Closed);
}

void AwardsStoreViewManager::Close(AwardsViewState last, AwardsStoreCloseReason reason) {
    last.CloseReason = reason;
    _closed.TrySetResult(last);
}

void AwardsStoreViewManager::ConfirmPurchaseAwardClicked(const Ref<Award>& award,
                                                         const Ref<AwardsAccountInfo>& account) {
    if (!IsBuying()) _purchase = StartRoutine(Buy(award, account));
}

Routine AwardsStoreViewManager::Buy(Ref<Award> award, Ref<AwardsAccountInfo> account) {
    ReportInCurrentView("purchase_confirm_clicked", false, award.Get());
    const Ref<Purchases> purchases = _store->Host.purchases;
    const Task<UniResponse<AwardOwned>> answer = purchases->Buy(_user, award, account);
    if ((co_await answer).responseCode() != 0) purchases->Settle(*award);
    const Ref<AwardOwned> owned = co_await ProcessResponse(answer);
    if (!owned) co_return;
    _viewStack = {AwardsViewState{AwardsView::Home}};
    StartRoutine(UpdateLoyalty());
    ReportInCurrentView("purchase_confirmed", false, award.Get());
    LoadViewCached(AwardsView::Celebrate, owned);
}

// Cancels a purchase only once, because the service would reject a second request and the player would see an error.
Routine AwardsStoreViewManager::ConfirmCancelAwardClicked(int32_t transactionID) {
    if (std::exchange(_cancelledTransaction, transactionID) == transactionID) co_return;
    ReportInCurrentView("cancel_clicked");
    const Ref<CancelAwardResponse> cancelled =
        co_await ProcessResponse(_user->Awards->CancelOwnedAward(std::to_string(transactionID)));
    if (!cancelled) {
        _cancelledTransaction.reset();
        co_return;
    }
    ReportInCurrentView("cancel_confirmed");
    if (IsAt(AwardsView::WalletDetails)) { // unless the player has opened another view
        _viewStack = {AwardsViewState{AwardsView::Home}};
        LoadView(AwardsView::Wallet);
    }
    StartRoutine(UpdateLoyalty());
}

Task<Ref<AwardsAccountInfo>> AwardsStoreViewManager::UpdateAccountInfoClicked(Ref<AwardsAccountInfo> account) {
    ReportInCurrentView("update_info_clicked");
    return ProcessResponse(_user->Awards->UpdateInfo(*account));
}

// If no balance is available, the last known balance stays visible. The player will see an error at the next request.
Routine AwardsStoreViewManager::UpdateLoyalty() {
    const AwardsService& awards = *_user->Awards;
    const UniResponse<LoyaltyResponse> answer = co_await awards.Loyalty();
    Ref<LoyaltyResponse> balance = answer.ParseResponse();
    if (!balance || !answer.successful()) {
        const std::optional<double> known = awards.AnonymousPlayer() ? awards.LocalLoyaltyProvider() : std::nullopt;
        if (!known) co_return;
        balance = New<LoyaltyResponse>();
        balance->Loyalty = *known;
    }
    _user->Loyalty = balance->Loyalty;
    BindElements(Owner(), balance.Get());
    _store->OnLoyaltyUpdateEvent.Invoke(balance->Loyalty);
}

void AwardsStoreViewManager::Report(const std::string& st2, const std::string& st3, const std::string& n,
                                    const std::string& v, const Award* award) const {
    _store->OnAnalyticsEvent.Invoke(Tessorin::Analytics("Rewards", st2, st3, n, v, award));
}

void AwardsStoreViewManager::ReportInCurrentView(const std::string& event, bool hasValue, const Award* award) const {
    const AwardsViewState current = _currentView.value_or(AwardsViewState());
    Report(current.Name(), current.ID, event, hasValue ? current.ID : "", award);
}

} // namespace Orvenna
