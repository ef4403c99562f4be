#include "features/offers/EconEQInforPopup.h"

#include "game/HardCodedStrings.h"
#include "game/liveevents/Popups.h"
#include "game/store/EconEQMetaData.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

static constexpr const char *cClose = "close_econ_eq_infor_popup", *cCloseButton = "is_close_button";

QZ_SCREEN_DATA(EconEQInforData, NamedModelCollection, ActiveOnlyPurchase, ActiveClubAndDaily, ActiveOnlyZidor,
               CTAButtonText)

QZ_SCREEN_DATA(EconEQInforPopupProvider, MetaDataProvider, _econEQItemData)

static Ref<EconEQInfoPopup> InfoOf(const MetaSimulation& player) {
    const auto modifier = player.EconEQMetaData()->CurrentModifier();
    return modifier ? modifier->EconEqInfoPopup : nullptr;
}

void EconEQInforPopupProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto popup = intent.As<EconEQInforPopupIntent>()) {
        _eventName = popup->EventName;
        _popupId = popup->PopupId;
    }
    const auto info = InfoOf(*Services().Player);
    const auto hasSource = [&](EconEQPopupState state) {
        return info && std::ranges::count(info->InforSourceNames, state) > 0;
    };
    _econEQItemData->ActiveOnlyPurchase->Set(hasSource(EconEQPopupState::HasPurchase));
    _econEQItemData->ActiveClubAndDaily->Set(hasSource(EconEQPopupState::ClubAndDaily));
    _econEQItemData->ActiveOnlyZidor->Set(hasSource(EconEQPopupState::HasZidor));
    const bool leadsToStore = hasSource(EconEQPopupState::HasPurchase);
    const std::string text = Services().Text(leadsToStore ? Strings::CheckItOut : Strings::Awesome);
    _econEQItemData->CTAButtonText->Set(!text.empty()  ? text
                                        : leadsToStore ? Translated("Check it out")
                                                       : Translated("Awesome!"));
}

void EconEQInforPopupProvider::OnAdd() {
    using Self = EconEQInforPopupProvider;
    MetaDataProvider::OnAdd();
    _actions.On(Services().Actions, "on_click_cta_button_infor_popup", this, &Self::OnClickCTAButton);
    _actions.On(Services().Actions, cClose, this, [](Self& self, const Value& param) {
        const DataKey* sent = param.Is<ActionParams>() ? FirstParam<DataKey>(param.As<ActionParams>()) : nullptr;
        self.ReportClose(sent && sent->ToString() == cCloseButton);
    });
}

void EconEQInforPopupProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void EconEQInforPopupProvider::OnClickCTAButton() {
    const Ref<UIActionRegistry> actions = Services().Actions;
    const bool leadsToStore = _econEQItemData->ActiveOnlyPurchase->Value();
    actions->TryTriggerAction(cClose, leadsToStore ? Value(true) : Value());
    if (leadsToStore) actions->TryTriggerAction("enter_store_state");
}

void EconEQInforPopupProvider::ReportClose(bool isByCloseButton) const {
    BrackwenTelemetry::Emit(Services().Player->TelemetryReceiver(), TelemetryType::UI_Popup,
                            {{"popup_id", _popupId},
                             {"trigger_id", _eventName == "on_activate" ? "player_level_up" : _eventName},
                             {"source", "level_group_progression"},
                             {"closed", isByCloseButton},
                             {"click_button_1", !isByCloseButton},
                             {"text_button_1", _econEQItemData->CTAButtonText->Value()}});
}

void EconEQInforPopupDialog::Describe(DescriptionOf<EconEQInforPopupDialog>& type) {
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    type.Injects(&EconEQInforPopupDialog::_container);
}

void EconEQInforPopupDialog::Show() {
    BrackwenStackedPanel::Show();
    _actions.On(_uiActionReg, cClose, this, &EconEQInforPopupDialog::OnClose);
}

void EconEQInforPopupDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::ReleaseAll();
}

void EconEQInforPopupDialog::OnClose(const Value& param) {
    if (AreActionsComplete()) return;
    const MetaServices services(*_container.Lock());
    const auto info = InfoOf(*services.Player);
    _uiActionReg->TryTriggerAction("un_register_econ_eq_infor_popup", info ? Value(info->ActivePopup) : Value());
    if (param.Is<bool>() && param.As<bool>())
        CloseQuickly();
    else
        CloseWithoutAction();
    services.Commands->Dispatch(New<CloseEconEQInfoPopupCmd>());
}

bool ShowEconEQInfo(const MetaServices& services, std::function<void()> whenClosed) {
    const auto info = InfoOf(*services.Player);
    if (!info) return false;
    const auto intent = New<EconEQInforPopupIntent>();
    intent->EventName = "on_activate";
    intent->PopupId = info->ActivePopup ? std::string(info->ActivePopup->ProtoName()) : "";
    return services.Panels().Open<EconEQInforPopupProvider>(
               intent, StackInsertPosition::Active, [whenClosed = std::move(whenClosed)](BrackwenStackedPanel& panel) {
                   panel.CloseAction = whenClosed;
               }) != BrackwenStackPanelManager::cNotOpened;
}

} // namespace Brackwen::Client
