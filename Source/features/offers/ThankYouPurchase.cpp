#include "features/offers/ThankYouPurchase.h"

#include "game/telemetry/BrackwenTelemetry.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Client {

static constexpr const char* cClosing = "play_close_thankyou_popup";

QZ_SCREEN_DATA(ThankYouPurchaseDataProvider, MetaDataProvider, IsPlayIntroTimeline)

void ThankYouPurchaseDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    _actions.On(Services().Actions, cClosing, this, [](ThankYouPurchaseDataProvider& self) {
        self.IsPlayIntroTimeline->Set(true);
        self.Services().Audio->PostEvent("Play_ui_zidor_pass_lock_break");
    });
}

void ThankYouPurchaseDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void ThankYouPurchaseDialog::Describe(DescriptionOf<ThankYouPurchaseDialog>& type) {
    using Self = ThankYouPurchaseDialog;
    type.Base<ActionDialog>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _popupId, _source, _labelBtn1, _labelBtn2, _labelBtn3)
    type.Injects(&Self::_metaSimProvider);
}

void ThankYouPurchaseDialog::Show() {
    ActionDialog::Show();
    for (const char* button : {"x", "1", "2", "3"})
        _actions.On(_uiActionReg, std::string("close_thankyou_popup_using_button_") + button, this,
                    [button](ThankYouPurchaseDialog& self) { self.Report(button); });
}

void ThankYouPurchaseDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void ThankYouPurchaseDialog::Report(const std::string& clicked) {
    const bool isClosed = clicked != "1"; // only the first button leads to the purchased item
    JsonObject fields{{"popup_id", _popupId}, {"trigger_id", "purchase"}, {"source", _source}, {"closed", isClosed}};
    const std::pair<std::string, const Handle<Engine::Label>&> buttons[] = {
        {"1", _labelBtn1}, {"2", _labelBtn2}, {"3", _labelBtn3}};
    for (const auto& [button, label] : buttons) {
        JsonValue isClicked, text; // null for buttons that the panel doesn't have
        if (label) {
            isClicked = false;
            text = label->_text;
        }
        if (button == clicked) isClicked = true;
        fields.Set("click_button_" + button, isClicked);
        fields.Set("text_button_" + button, text);
    }
    BrackwenTelemetry::Emit(_metaSimProvider->Sim()->TelemetryReceiver(), TelemetryType::UI_Popup, fields);
}

namespace {

// GetTask() completes when the panel triggers cClosing.
class ThanksSeen final : public Object {
public:
    explicit ThanksSeen(const Ref<UIActionRegistry>& actions) {
        _actions.On(actions, cClosing, this, [](ThanksSeen& self) { self._seen.TrySetResult(); });
    }
    Task<> GetTask() const { return _seen.GetTask(); }

private:
    ActionSubscriber _actions;
    TaskCompletionSource<> _seen;
};

} // namespace

Task<> ShowThankYou(MetaServices services, std::string panel) {
    const auto seen = New<ThanksSeen>(services.Actions);
    if (services.Panels().ActivatePanel(panel, UILayerId::CelebrationLayer,
                                        {{&TypeOf<ThankYouPurchaseDataProvider>(), New<ThankYouPurchaseIntent>()}}) ==
        BrackwenStackPanelManager::cNotOpened)
        co_return;
    services.Audio->PostEvent("Play_ui_zidor_pass_show_thank_you_popup");
    co_await seen->GetTask();
}

} // namespace Brackwen::Client
