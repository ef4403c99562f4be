#pragma once
// Interfaces through which the lobby accesses other parts of the client. Each is an optional service in the container;
// without the service, the lobby doesn't offer its features.
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/binding/DataProvider.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

// Returns whether the game runs without a server. Screens then hide everything that needs a server.
inline bool IsOffline(Container& services) {
    const auto composition = services.TryResolve<EnginePrefsDrivenConfig>();
    return composition && composition->ConnectionMode == SessionConnectionMode::Offline;
}

// Tells the lobby whether the club has news, and how many messages are unread.
class ILobbyNews {
public:
    virtual ~ILobbyNews() = default;
    virtual bool ClubHasNews() const = 0;
    virtual std::optional<int32_t> UnreadMails() const = 0; // empty if not known yet
};

// Provides the data of the club screens, and the club chat.
class IClubs {
public:
    virtual ~IClubs() = default;
    virtual std::vector<TypeAndIntent> DataProviders() = 0; // the providers exist while the player is in the lobby
    virtual Task<> Sync() = 0;                              // fetches the player's club and its events from the server
    virtual Task<> SyncLeagueEvents() = 0;
    virtual void StartChat(const std::string& channel) = 0;
    virtual void EndChat() = 0;
};

// The store for chips and diamonds.
class IStore {
public:
    virtual ~IStore() = default;
    virtual void Open(const std::string& category, UILayerId layer) = 0; // an empty category opens the first tab
};

// The player's login to a social network.
class ISocialLogin {
public:
    virtual ~ISocialLogin() = default;
    virtual Task<> Login() = 0; // "logged_in_successfully" is triggered on success
    virtual void Logout() = 0;  // asks for confirmation first
    virtual bool IsLoggedIn() const = 0;
    virtual bool HasChangedAccount() const = 0; // whether the player has signed in to another account
};

} // namespace Brackwen::Client
