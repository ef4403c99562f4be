#include "features/pass/PassRoundel.h"

#include "engine/frame/World.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/telemetry/StoreTelemetry.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using Screen = ZidorPassManager::PassScreenName;

static constexpr float cNewSeasonSeconds = 3;

QZ_SCREEN_DATA(ZidorPassRoundelItemModel, EventHUDItemModel, _eventZidorPassProgress, ActiveBadge, ActiveLock,
               ActiveNewSeason, LastDayText, levelUnlocked)

ZidorPassRoundelItemModel::ZidorPassRoundelItemModel(const MetaServices& services, const Ref<IDeepLinks>& links,
                                                     const Ref<ZidorPassManager>& pass,
                                                     Ref<DynamicAssetDownloadManager> downloads)
    : EventHUDItemModel(services, links), ActiveLock(!pass->IsUnlocked()), LastDayText(services.Text(Strings::LastDay)),
      levelUnlocked(pass->UnlockedLevel()), _services(services), _links(links), _pass(pass),
      _downloads(std::move(downloads)) {
    TemplateName->Set(pass->Pass()->RoundelPrefab);
    if (const auto season = pass->Event()) TimeRemaining->UpdateEndTime(season->EndTime().ToDateTime());
    Refresh();
}

void ZidorPassRoundelItemModel::OnAdd() {
    EventHUDItemModel::OnAdd();
    using Self = ZidorPassRoundelItemModel;
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](Self& self, const ZidorPassProgressChanged&) { self.Refresh(); }});
    _actions.On(_services.Actions, "show_new_season_badge", this, [](Self& self) { self.ActiveNewSeason->Set(true); });
    _actions.On(_services.Actions, "close_new_season_badge", this,
                [](Self& self) { self.ActiveNewSeason->Set(false); });
}

void ZidorPassRoundelItemModel::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    EventHUDItemModel::OnRemove();
}

void ZidorPassRoundelItemModel::Refresh() {
    if (!_pass->Pass()) return; // without a season, the lobby removes this badge
    _eventZidorPassProgress->Set(_pass->IsReachBonusBank() ? _pass->CurrentBonusTier().Ratio()
                                                           : _pass->CurrentMileStone().Fill());
    ActiveBadge->Set(_pass->IsUnlocked() && _pass->CheckIfHaveClaimableReward());
}

bool ZidorPassRoundelItemModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const bool isTap = actionName == "Goto" || actionName == "show_tap_tip"; // the latter is sent by the lock's button
    if (!isTap || !_pass->Pass()) return EventHUDItemModel::TryDefaultActionHandling(actionName, params);
    if (_downloads && !_downloads->FinishedToDownloadBundlesForTemplates({TemplateName->Value()})) return false;
    StoreTelemetry::ReportPass(*_services.Player, TelemetryType::ClickToOpenPassPopup,
                               {{"source", Screen::HomeScreen}});
    if (_pass->IsUnlocked())
        OpenPass();
    else
        ExplainLock();
    return true;
}

void ZidorPassRoundelItemModel::ExplainLock() const {
    const auto tip = New<GenericTapTipAutoHideIntent>();
    tip->Title = _services.Text(Strings::ZidorPassTooltipTile);
    tip->Message = _services.Text(Strings::ZidorPassTooltipDesc, levelUnlocked->Value());
    tip->Size = {400, 170, 0};
    tip->LifeTime = 3;
    tip->ActiveArrow = false;
    _services.Panels().ActivateTapTipAutoHide("ZidorPassLocked", tip);
}

void ZidorPassRoundelItemModel::OpenPass() {
    const std::string link = _pass->Pass()->DeepLinkRoundel;
    if (link.empty()) return ExplainLock();
    if (!_links) return;
    _links->OpenLink(link, {});
    StoreTelemetry::ReportPass(*_services.Player, TelemetryType::ImpressionPassPopup,
                               {{"source", Screen::HomeScreen}, {"screen", Screen::MainScreen}});
}

void NewSeasonBadge::Describe(DescriptionOf<NewSeasonBadge>& type) {
    using Self = NewSeasonBadge;
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&Self::_pass, &Self::_preferences, &Self::_actionRegistry, &Self::_panels, &Self::_toasts);
}

bool NewSeasonBadge::ShouldShow() const {
    using enum UILayerId;
    static constexpr UILayerId cLayersAbove[] = {TapTipLayer,        LocalPopupLayer4_5, LocalPopupLayer5,
                                                 LocalPopupLayer6,   CelebrationLayer,   FTUELayer,
                                                 LoadingScreenLayer, GlobalPopupLayer};
    return _pass->Pass() && _pass->IsUnlocked() && !_toasts->IsPaused() &&
           _preferences->GetText(EnginePrefsDrivenConfig::HasSeenNewSeasonTooltip) != _pass->EventId() &&
           !_panels.Lock()->HasAnyActivePanelAtLayers(cLayersAbove);
}

void NewSeasonBadge::Update() {
    const bool isOpened = _seconds > 0 && _panels.Lock()->IsPanelActive("SeasonPassDialog");
    if (_pass->Pass() && (isOpened || _seconds >= cNewSeasonSeconds))
        _preferences->SetText(EnginePrefsDrivenConfig::HasSeenNewSeasonTooltip, _pass->EventId());
    if (!ShouldShow()) return Hide();
    _seconds += GetWorld().FrameSeconds();
    _actionRegistry->TryTriggerAction("show_new_season_badge"); // every frame, as the lobby may replace the badge
}

void NewSeasonBadge::Hide() {
    if (std::exchange(_seconds, 0.0f) > 0) _actionRegistry->TryTriggerAction("close_new_season_badge");
}

} // namespace Brackwen::Client
