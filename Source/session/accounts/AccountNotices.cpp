#include "session/accounts/AccountNotices.h"

#include "content/compiler/InterpolatedLocString.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

void AccountNotices::Show(const std::string& title, const std::string& message,
                          std::vector<GenericMessageBoxOption> buttons) const {
    if (buttons.empty()) buttons.push_back({.ButtonText = TextOf(BuiltInLocStrings::OK)});
    _services.Lock()->Resolve<UIManager>()->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, title, message, false, StackInsertPosition::Active, std::move(buttons));
}

std::string AccountNotices::Text(int32_t contentID) const {
    return TextIn(*_services.Lock()->Resolve<IProtoResolver>(), contentID);
}

} // namespace Brackwen::Client
