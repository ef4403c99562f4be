#include "features/lobby/SystemDialogs.h"

#include "features/account/AccountConflictDataProvider.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/mail/MailDataProvider.h"
#include "features/news/MOTDDataProvider.h"
#include "features/settings/SettingsDataProvider.h"

namespace Brackwen::Client {

SystemDialogs::SystemDialogs(Container& services) : _services(services) {
    using Self = SystemDialogs;
    const Ref<IUIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "show_settings", this, [](Self& self) {
        self.Open("SettingsDialog", UILayerId::LocalPopupLayer5, TypeOf<SettingsDataProvider>(), New<SettingsIntent>());
    });
    _actions.On(actions, "show_mailbox", this, [](Self& self) {
        self.Open("MailboxPanel", UILayerId::LocalPopupLayer2, TypeOf<MailDataProvider>(), nullptr);
    });
    _actions.On(actions, "request_name", this, [](Self& self) { AskForName(self._services.Panels()); });
    _actions.On<JsonArray>(actions, "qzauth_profile_conflict", this, [](Self& self, const JsonArray& accounts) {
        const auto conflict = New<AccountConflictIntent>();
        conflict->ConflictData = accounts;
        self.Open("AccountConflictDialog", UILayerId::LocalPopupLayer6, TypeOf<AccountConflictDataProvider>(),
                  conflict);
    });
    _actions.On(actions, "session_start", this, &Self::ShowAnnouncements);
}

// One of each is enough, however often its button is tapped.
void SystemDialogs::Open(const char* dialog, UILayerId layer, const Type& provider, const Ref<IIntent>& intent) const {
    if (!_services.Panels().IsPanelActive(dialog))
        _services.Panels().ActivatePanel(dialog, layer, {{&provider, intent}});
}

void SystemDialogs::ShowAnnouncements() {
    if (_services.Player->MOTDManager()->HasFullMessageToDisplay())
        Open("MOTDDialog", UILayerId::LocalPopupLayer2, TypeOf<MOTDDataProvider>(), New<MOTDIntent>());
}

} // namespace Brackwen::Client
