#include "features/settings/SettingsDialog.h"

#include "features/MetaServices.h"
#include "features/account/DeleteAppleAccountConfirmProvider.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Client {

void SettingsDialog::Describe(DescriptionOf<SettingsDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Injects(&SettingsDialog::_container);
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
    BrackwenTelemetry::Emit(services.Player->TelemetryReceiver(), TelemetryType::DeleteAccountPopup,
                            {{"qzid", services.Player->Player()->QzID()}});
}

} // namespace Brackwen::Client
