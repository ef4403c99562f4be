#include "client/features/settings/SettingsDialog.h"

#include "client/features/MetaServices.h"
#include "client/features/account/DeleteAppleAccountConfirmProvider.h"
#include "client/features/account/InitSocialMessageBoxDataProvider.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Client {

void SettingsDialog::Describe(DescriptionOf<SettingsDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Field("_container", &SettingsDialog::_container).Mark(Injected{});
}

void SettingsDialog::Show() {
    ActionDialog::Show();
    _actions.On(_uiActionReg, "show_delete_apple_account_confirm_popup", this, &SettingsDialog::ConfirmDeletion);
    _actions.On(_uiActionReg, "close_settings", this,
                [](SettingsDialog& self) { self._uiActionReg->TryTriggerAction("update_pips"); });
    const MetaServices services(*_container.Lock());
    if (!services.Player->Player()->IsNameSet()) AskForName(services.Panels());
}

void SettingsDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void SettingsDialog::ConfirmDeletion() {
    const MetaServices services(*_container.Lock());
    services.Panels().ActivatePanel("DeleteAppleAccountConfirmDialog", UILayerId::GlobalPopupLayer,
                                    {{&TypeOf<DeleteAppleAccountConfirmProvider>(), nullptr}});
    Sim::BrackwenTelemetry::Emit(services.Player->TelemetryReceiver(), TelemetryType::DeleteAccountPopup,
                                 {{"qzid", services.Player->Player()->QzID()}});
}

} // namespace Brackwen::Client
