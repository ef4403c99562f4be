#include "features/services/debug/DebugDialog.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void DebugDialog::Describe(DescriptionOf<DebugDialog>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Injects(&DebugDialog::_container);
}

void DebugDialog::Show() {
    ActionDialog::Show();
    _tools = New<DebugTools>(*_container.Lock());
    for (const auto& actions : {CheatActions(), ToolActions()})
        for (const DebugAction& action : actions)
            _actions.On(_uiActionReg, action.Name, this, [&action](DebugDialog& self) {
                if (action.Logged) QzLogger::LogNormal("Debug", "{0}", action.Logged);
                action.Run(*self._tools);
            });
}

void DebugDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

} // namespace Brackwen::Client
