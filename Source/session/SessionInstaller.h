#pragma once
// What the player has beside his game: an account, mail, a chat, and other players.
//
//     InstallSessionServices(services, {.Clock = clock, .MainThread = world.MainThread, .PlayerFolder = folder});
//     services->Resolve<IMailClient>()->GetMailAsync();
//
// Who plays online needs an account server in the configuration (accounts/AccountServer.h):
//
//     "qzauth": {"url": "https://accounts.example", "providers": {"facebook": {"permissions": ["email"]}}}
#include "core/injection/Container.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/time/Clock.h"

namespace Qz::DeferredClient {
class ClientSystemManager;
}

namespace Brackwen::Client {

struct SessionHost {
    Qz::IClock& Clock;
    Qz::SynchronizationContext& MainThread;
    std::string PlayerFolder;
};
void InstallSessionServices(Qz::Core::Container& services, const SessionHost& host);
// Those that begin with the client.
void RegisterSessionSystems(Qz::Core::Container& services, Qz::DeferredClient::ClientSystemManager& systems);

} // namespace Brackwen::Client
