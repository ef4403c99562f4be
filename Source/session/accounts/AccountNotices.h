#pragma once
// Shows messages about the player's account in a message box.
//
//     notices.Show(TextOf(BuiltInLocStrings::ERROR), TextOf(BuiltInLocStrings::CANCELLED_AUTH));
//     notices.Show(notices.Text(Strings::SignOutTitle), notices.Text(Strings::SignOutMessage), {…});  // custom buttons
#include "core/injection/Container.h"
#include "screens/ui/messages/MessageBoxIntents.h"

namespace Brackwen::Client {

class AccountNotices {
public:
    explicit AccountNotices(const Ref<Core::Container>& services) : _services(services) {}

    void Show(const std::string& title, const std::string& message,
              std::vector<GenericMessageBoxOption> buttons = {}) const; // shows an "Ok" button by default
    std::string Text(int32_t contentID) const;                          // empty until the content is loaded

private:
    const WeakRef<Core::Container> _services;
};

} // namespace Brackwen::Client
