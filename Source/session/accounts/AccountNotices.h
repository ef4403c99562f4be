#pragma once
// Messages to the player about the account: a box with a title, a sentence and a button.
//
//     notices.Show(TextOf(BuiltInLocStrings::ERROR), TextOf(BuiltInLocStrings::CANCELLED_AUTH));
//     notices.Show(notices.Text(Strings::SignOutTitle), notices.Text(Strings::SignOutMessage), {…});   // other buttons
#include "core/injection/Container.h"
#include "screens/ui/messages/MessageBoxIntents.h"

namespace Brackwen::Client {

class AccountNotices {
public:
    explicit AccountNotices(const Ref<Core::Container>& services) : _services(services) {}

    void Show(const std::string& title, const std::string& message,
              std::vector<GenericMessageBoxOption> buttons = {}) const; // by default, an "Ok" button
    std::string Text(int32_t contentID) const;                          // empty until the content is loaded

private:
    const WeakRef<Core::Container> _services;
};

} // namespace Brackwen::Client
