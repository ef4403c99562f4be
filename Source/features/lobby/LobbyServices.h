#pragma once
// The interfaces through which the lobby's data uses other parts of the client. Each is a service in the container; if
// one is missing, the lobby shows nothing of it.
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/binding/DataProvider.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

// Whether the player plays without a server. Screens then hide everything that needs one.
inline bool IsOffline(Container& services) {
    const auto composition = services.TryResolve<EnginePrefsDrivenConfig>();
    return composition && composition->ConnectionMode == SessionConnectionMode::Offline;
}

// News that waits for the player in other parts of the lobby.
class ILobbyNews {
public:
    virtual ~ILobbyNews() = default;
    virtual bool ClubHasNews() const = 0;
    virtual std::optional<int32_t> UnreadMails() const = 0; // empty if it isn't known yet
};

// The data of the clubs' screens, and their chat.
class IClubs {
public:
    virtual ~IClubs() = default;
    virtual std::vector<TypeAndIntent> DataProviders() = 0; // they exist while the player is in the lobby
    virtual Task<> Sync() = 0;                              // asks the server for the player's club and its events
    virtual Task<> SyncLeagueEvents() = 0;
    virtual void StartChat(const std::string& channel) = 0;
    virtual void EndChat() = 0;
};

// The store, in which the player buys chips and diamonds.
class IStore {
public:
    virtual ~IStore() = default;
    virtual void Open(const std::string& category, UILayerId layer) = 0; // an empty category opens the first tab
};

// The player's account with a social network.
class ISocialLogin {
public:
    virtual ~ISocialLogin() = default;
    virtual Task<> Login() = 0; // "logged_in_successfully" follows when it has succeeded
    virtual void Logout() = 0;  // asks the player first
    virtual bool IsLoggedIn() const = 0;
    virtual bool HasChangedAccount() const = 0; // whether the player has signed in to another account
};

} // namespace Brackwen::Client
