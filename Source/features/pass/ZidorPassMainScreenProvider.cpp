#include "features/pass/ZidorPassMainScreenProvider.h"

#include "features/offers/OfferPopups.h"
#include "game/EventDomains.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/telemetry/StoreTelemetry.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/assets/DynamicAssetDownloads.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Keys = EnginePrefsDrivenConfig;
using Screen = ZidorPassManager::PassScreenName;

void ZidorPassMainScreenProvider::Describe(DescriptionOf<ZidorPassMainScreenProvider>& type) {
    using Self = ZidorPassMainScreenProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ZidorPassMainProgressCells, BonusBankModel, CurrentMileStoneIndex,
            CurrentMilestonePassPointProgressValue, CurrentMilestoneProgress, IsPurchaseGoldPass, OpenPopupPurchaseVFX,
            TimeRemaining)
    type.Injects(&Self::_zidorPassManager, &Self::_preferences, &Self::_deepLinkManager);
}

void ZidorPassMainScreenProvider::Initialize(const Ref<IIntent>&) {
    const auto pass = _zidorPassManager->Pass();
    TimeRemaining = New<TimerModel>(Services().Time);
    if (!pass)
        return QzLogger::LogWarning("zidor_pass",
                                    "Rurud odiz: should not be called when we don't have bingo pass active");
    if (const auto season = _zidorPassManager->Event()) TimeRemaining->UpdateEndTime(season->EndTime().ToDateTime());
    for (int32_t i = 0; i < static_cast<int32_t>(pass->MileStones.size()); ++i)
        ZidorPassMainProgressCells->Add(New<Cell>(*pass, i));
    for (const Ref<ModelBase>& cell : *ZidorPassMainProgressCells)
        for (const bool isGolden : {false, true}) {
            const auto& reward = cell.Cast<Cell>()->RewardOf(isGolden);
            reward->HasPreview->Set(PreviewOf(*reward) != nullptr);
        }
    _shownMileStones = ExchangeShownMileStones();
    Refresh();
    if (const auto next = CellAt(_shownMileStones))
        next->BringIntoView->Set(true);
    else
        BonusBankModel->BringIntoView->Set(true);
}

void ZidorPassMainScreenProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = ZidorPassMainScreenProvider;
    _isOpen = true;
    const auto refreshOn = [&]<class TEvent>(std::type_identity<TEvent>) {
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                    {this, [](Self& self, const TEvent&) { self.Refresh(); }});
    };
    refreshOn(std::type_identity<ZidorPassProgressChanged>());
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](Self& self, const ZidorPassEventDeactivated&) {
                                     self.Services().Actions->TryTriggerAction("zidor_pass_closes");
                                 }});
    _actions.On(Services().Actions, "close_zidor_pass", this, &Self::Close);
    _actions.On(Services().Actions, "open_purchase_zidor_pass_offer", this,
                [](Self& self) { ForgetTask(self.OpenGoldenPassOffer("pass_plus_column_button", true)); });
    _actions.On(Services().Actions, "open_purchase_zidor_pass_offer_from_bottom_button", this,
                [](Self& self) { ForgetTask(self.OpenGoldenPassOffer("pass_plus_bottom_button")); });
    _actions.On(Services().Actions, "update_view_after_purchase_gold_pass", this, [](Self& self) {
        for (const Ref<ModelBase>& cell : *self.ZidorPassMainProgressCells)
            cell.Cast<Cell>()->ActiveUnlockVFX->Set(true);
    });
    _actions.On(Services().Actions, "click_info_pass_button", this, &Self::ShowInfo);
    ListenToClaims();
    Services().Audio->PostEvent("Play_ui_powerpass_logo_popup");
}

void ZidorPassMainScreenProvider::OnRemove() {
    _isOpen = false;
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

Ref<ZidorPassMainProgressCellModel> ZidorPassMainScreenProvider::CellAt(int32_t index) const {
    return index >= 0 && index < ZidorPassMainProgressCells->Count() ? ZidorPassMainProgressCells->At<Cell>(index)
                                                                     : nullptr;
}

// Updates all data that depends on the player's progress. Newly reached milestones look unreached until their
// animation. Claiming a gift also calls this function, and mustn't reset the milestone that is being animated.
void ZidorPassMainScreenProvider::Refresh() {
    const auto pass = _zidorPassManager->Pass();
    if (!pass) return;
    const ZidorPassManager::Goal goal = _zidorPassManager->CurrentMileStone();
    CurrentMileStoneIndex->Set(goal.Index + 1);
    CurrentMilestonePassPointProgressValue->Set(goal.ToString());
    CurrentMilestoneProgress->Set(goal.Fill());
    IsPurchaseGoldPass->Set(_zidorPassManager->IsPurchasedGoldenPass());
    BonusBankModel->Update(*_zidorPassManager, Services().Player);
    _reachedMileStones = goal.Index + _zidorPassManager->IsReachBonusBank();
    for (const Ref<ModelBase>& each : *ZidorPassMainProgressCells)
        if (const auto cell = each.Cast<Cell>(); !_isAnimating || cell->Index() != _shownMileStones) ShowCell(*cell);
    if (_shownMileStones >= _reachedMileStones) return;
    _preferences->SetInt(Keys::CurrentMileStoneHasAnimationActive, _reachedMileStones + 1);
    if (!std::exchange(_isAnimating, true)) ForgetTask(ShowNewMileStones());
}

void ZidorPassMainScreenProvider::ShowCell(Cell& cell) const {
    const int32_t index = cell.Index();
    const bool isReached = index < _shownMileStones;
    const bool isNext = index == _reachedMileStones && _shownMileStones == _reachedMileStones;
    cell.MilestoneCompleted->Set(isReached);
    cell.IsCurrentTier->Set(isNext);
    cell.MileStoneProgress->SetUntyped(isReached ? 1.0f : isNext ? CurrentMilestoneProgress->Value() : 0.0f);
    cell.UnlockedGoldPass->Set(IsPurchaseGoldPass->Value());
    for (const bool isGolden : {false, true})
        cell.RewardOf(isGolden)->SetRewardStatus(isReached ? _zidorPassManager->StatusOf(index, isGolden)
                                                           : PassRewardStatus::UnClaimable);
}

// Resets the stored values if another player uses the device or a new season has started.
int32_t ZidorPassMainScreenProvider::ExchangeShownMileStones() const {
    const int32_t reached = _zidorPassManager->CurrentMileStone().Index + _zidorPassManager->IsReachBonusBank();
    const std::string season = Format("{0}_{1}", Services().Player->Player()->QzID(), _zidorPassManager->EventId());
    if (_preferences->GetText(Keys::CurrentZidorPassEventId) != season) {
        _preferences->SetText(Keys::CurrentZidorPassEventId, season);
        _preferences->Delete(Keys::CurrentMileStoneHasAnimationActive);
        _preferences->Delete(Keys::TriggerOfferPassPopupTimeStamp);
    }
    const int32_t last = _preferences->GetInt(Keys::CurrentMileStoneHasAnimationActive);
    const int32_t shown = last < 1 ? reached : std::min(last - 1, reached);
    _preferences->SetInt(Keys::CurrentMileStoneHasAnimationActive, reached + 1);
    return shown;
}

// Animates the newly reached milestones one after another, until the player closes the screen.
Task<> ZidorPassMainScreenProvider::ShowNewMileStones() {
    const MetaServices services = Services();
    co_await services.Sequencer->ScaledDelay(900);
    while (_isOpen && _shownMileStones < _reachedMileStones) {
        const auto cell = CellAt(_shownMileStones);
        if (!cell) break;
        services.Audio->PostEvent("Play_ui_zidor_pass_progress_downward");
        cell->BringIntoView->Set(true);
        cell->IsCurrentTier->Set(true);
        cell->MileStoneProgress->SetUntyped(1.0f); // the bar fills during the delay
        co_await services.Sequencer->ScaledDelay(550);
        ++_shownMileStones;
        ShowCell(*cell);
        cell->ActiveReachMileStoneVFX->Set(true);
        services.Audio->PostEvent("Play_ui_zidor_pass_progress_reach_milestone");
        co_await services.Sequencer->ScaledDelay(350);
    }
    _isAnimating = false;
    if (_isOpen) Refresh();
}

// Offering the golden pass, and closing the screen.

Task<> ZidorPassMainScreenProvider::OpenGoldenPassOffer(const char* entry, bool hasSparks) {
    const auto pass = _zidorPassManager->Pass();
    if (!pass || _zidorPassManager->IsPurchasedGoldenPass()) {
        Services().Audio->PostEvent("Play_ui_button_click");
        co_return;
    }
    const auto offer = Services().Player->TacticalOfferManager()->GetTacticalOffer(pass->GoldenPassOffer.Proto());
    if (!offer) co_return;
    // The offer isn't opened while its popup is being downloaded, because the popup would appear at an unexpected
    // moment.
    const auto downloads = _container.Lock()->TryResolve<DynamicAssetDownloadManager>();
    if (downloads && !downloads->FinishedToDownloadBundlesForTemplates(TemplatesOf(*offer->Proto()))) co_return;
    Services().Audio->PostEvent("Play_ui_zidor_pass_click_purchase_btn");
    if (hasSparks) {
        OpenPopupPurchaseVFX->Set(true);
        co_await Services().Sequencer->ScaledDelay(300);
        OpenPopupPurchaseVFX->Set(false);
        if (!_isOpen) co_return;
    }
    _deepLinkManager->OpenLink("internal://intent/offer_zidor_pass", {{"id", offer->OfferId}, {"entry", entry}});
    StoreTelemetry::ReportPass(*Services().Player, TelemetryType::ImpressionPassPopup,
                               {{"source", Screen::MainScreen}, {"screen", Screen::PurchaseScreen}});
}

void ZidorPassMainScreenProvider::ShowInfo() {
    StoreTelemetry::ReportPass(*Services().Player, TelemetryType::ImpressionPassPopup,
                               {{"source", Screen::MainScreen}, {"screen", Screen::InfoScreen}});
    Services().Panels().ActivateGenericMessageBox(
        UILayerId::LocalPopupLayer6, Translated("Season pass"),
        Translated("Daub the stars on your cards! Each milestone has a gift for you, and a second one with the golden "
                   "pass."),
        true);
}

// Offers the golden pass to players who close the screen, at most once per cooldown period.
void ZidorPassMainScreenProvider::OfferGoldenPassOnClosing() {
    const auto pass = _zidorPassManager->Pass();
    if (!pass || pass->CooldownTriggerPassPopup <= 0 || _zidorPassManager->IsPurchasedGoldenPass() ||
        CurrentMileStoneIndex->Value() < pass->MileStoneRequireForTriggerPassPopup)
        return;
    const int64_t now = Services().Player->Now().ToDateTime().ToUnixSeconds();
    const auto last = TryParse<int64_t>(_preferences->GetText(Keys::TriggerOfferPassPopupTimeStamp));
    if (last && now - *last < pass->CooldownTriggerPassPopup) return;
    ForgetTask(OpenGoldenPassOffer("closed_battle_pass_main_screen"));
    _preferences->SetText(Keys::TriggerOfferPassPopupTimeStamp, std::to_string(now));
}

void ZidorPassMainScreenProvider::Close() {
    if (IsProcessing()) return;
    _isOpen = false;               // the dialog takes a moment to close
    const auto self = RefTo(this); // kept alive, because the dialog that owns this object closes now
    Services().Actions->TryTriggerAction("zidor_pass_closes");
    OfferGoldenPassOnClosing();
}

} // namespace Brackwen::Client
