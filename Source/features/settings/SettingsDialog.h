#pragma once
// The settings dialog, which includes the player's profile. If the player has no name yet, the dialog asks for one when
// it opens, except during a round.
//
//     panels->ActivatePanel("SettingsDialog", UILayerId::LocalPopupLayer5, SettingsDialog::Providers(false));
//
// "show_portrait_select", "show_all_badges" and "show_title_select" open the dialogs for customizing the profile.
//
//     {"type": "SettingsDialog", "ClosesOn": ["close_settings"], "BackAction": "close_settings"}
#include "core/injection/Container.h"
#include "features/ActionDialog.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class SettingsDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<SettingsDialog>& type);
    static std::vector<TypeAndIntent> Providers(bool isInRound);
    void Show() override;

protected:
    void ReleaseAll() override;

private:
    void ListenForChoices();
    void ConfirmDeletion();

    WeakRef<Container> _container;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
