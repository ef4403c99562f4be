#pragma once
// The settings' dialog. A player who has no name of his own yet is asked for one as it opens.
//
//     {"type": "SettingsDialog", "ClosesOn": ["close_settings"], "BackAction": "close_settings"}
#include "core/injection/Container.h"
#include "features/ActionDialog.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class SettingsDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<SettingsDialog>& type);
    void Show() override;

protected:
    void ReleaseAll() override;

private:
    void ConfirmDeletion();

    WeakRef<Container> _container;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
