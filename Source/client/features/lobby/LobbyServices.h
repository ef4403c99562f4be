#pragma once
// What the lobby's data asks of other parts of the client. Each is a service of the container; where there is none, the
// lobby shows nothing of it.
#include "client/shell/navigation/Intents.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Client {

// What waits for the player on the lobby's other sides.
class ILobbyNews {
public:
    virtual ~ILobbyNews() = default;
    virtual bool ClubHasNews() const = 0;
    virtual std::optional<int32_t> UnreadMails() const = 0; // none: it isn't known yet
};

// The player's account with a social network.
class ISocialLogin {
public:
    virtual ~ISocialLogin() = default;
    virtual Task<> Login() = 0; // "logged_in_successfully" tells when he is in
    virtual void Logout() = 0;  // he is asked first
    virtual bool IsLoggedIn() const = 0;
    virtual bool HasChangedAccount() const = 0; // he plays on as somebody else
};

} // namespace Brackwen::Client
