#pragma once
// What the lobby's data asks of other parts of the client. Each is a service of the container; where there is none, the
// lobby shows nothing of it.
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/binding/DataProvider.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

// Who plays without a server isn't shown what only one can do.
inline bool IsOffline(Container& services) {
    const auto composition = services.TryResolve<EnginePrefsDrivenConfig>();
    return composition && composition->ConnectionMode == SessionConnectionMode::Offline;
}

// What waits for the player on the lobby's other sides.
class ILobbyNews {
public:
    virtual ~ILobbyNews() = default;
    virtual bool ClubHasNews() const = 0;
    virtual std::optional<int32_t> UnreadMails() const = 0; // none: it isn't known yet
};

// What the clubs' screens show, and their chat.
class IClubs {
public:
    virtual ~IClubs() = default;
    virtual std::vector<TypeAndIntent> DataProviders() = 0; // for as long as the player is in the lobby
    virtual Task<> Sync() = 0;                              // asks the server for the player's club and its events
    virtual Task<> SyncLeagueEvents() = 0;
    virtual void StartChat(const std::string& channel) = 0;
    virtual void EndChat() = 0;
};

// Where the player buys chips and diamonds.
class IStore {
public:
    virtual ~IStore() = default;
    virtual void Open(const std::string& category, UILayerId layer) = 0; // an empty one: where it starts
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
