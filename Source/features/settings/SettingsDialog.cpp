#include "features/settings/SettingsDialog.h"

#include "features/MetaServices.h"
#include "features/account/DeleteAppleAccountConfirmProvider.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/people/PortraitSelectDataProvider.h"
#include "features/people/ProfileDataProviders.h"
#include "features/people/TitleSelectDataProvider.h"
#include "features/settings/SettingsDataProvider.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/zidor/round/ZidorSim.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

void SettingsDialog::Describe(DescriptionOf<SettingsDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Injects(&SettingsDialog::_container);
}

std::vector<TypeAndIntent> SettingsDialog::Providers(bool isInRound) {
    const auto settings = New<SettingsIntent>();
    settings->isGameplayState = isInRound;
    return {{&TypeOf<SettingsDataProvider>(), settings}, {&TypeOf<ProfileDataProvider>(), New<ProfileIntent>()}};
}

void SettingsDialog::Show() {
    ActionDialog::Show();
    ListenForChoices();
    _actions.On(_uiActionReg, "show_delete_apple_account_confirm_popup", this, &SettingsDialog::ConfirmDeletion);
    _actions.On(_uiActionReg, "close_settings", this,
                [](SettingsDialog& self) { self._uiActionReg->TryTriggerAction("update_pips"); });
    const MetaServices services(*_container.Lock());
    const bool isInRound = static_cast<bool>(_container.Lock()->Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim());
    if (!isInRound && !services.Player->Player()->IsNameSet())
        services.Panels().Open<InitSocialMessageBoxDataProvider>(New<InitSocialIntent>());
}

void SettingsDialog::ListenForChoices() {
    const auto openOn = [this](const char* action, const char* dialog, UILayerId layer, const Type& provider,
                               const Ref<IIntent>& intent) {
        _actions.On(_uiActionReg, action, this, [=, &provider](SettingsDialog& self) {
            MetaServices(*self._container.Lock()).Panels().ActivatePanel(dialog, layer, {{&provider, intent}});
        });
    };
    const auto badges = New<PortraitSelectIntent>();
    badges->StartingPage = ePortraitOptionType::Badge;
    const Type& portraits = TypeOf<PortraitSelectDataProvider>();
    openOn("show_portrait_select", "PortraitSelectDialog", UILayerId::LocalPopupLayer6, portraits,
           New<PortraitSelectIntent>());
    openOn("show_all_badges", "PortraitSelectDialog", UILayerId::LocalPopupLayer5, portraits, badges);
    openOn("show_title_select", "TitleSelectPanel", UILayerId::LocalPopupLayer6, TypeOf<TitleSelectDataProvider>(),
           nullptr);
}

void SettingsDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void SettingsDialog::ConfirmDeletion() {
    const MetaServices services(*_container.Lock());
    services.Panels().Open<DeleteAppleAccountConfirmProvider>();
    BrackwenTelemetry::Emit(services.Player->TelemetryReceiver(), TelemetryType::DeleteAccountPopup,
                            {{"qzid", services.Player->Player()->QzID()}});
}

} // namespace Brackwen::Client
