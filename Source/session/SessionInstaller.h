#pragma once
// Installs the services for the player's account, mail, chat and scoreboards, and for other players' profiles.
//
//     InstallSessionServices(services, {.Clock = clock, .MainThread = world.MainThread, .PlayerFolder = folder});
//     services->Resolve<IMailClient>()->GetMailAsync();
//
// Online play requires an account server in the configuration (accounts/AccountServer.h):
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
// Registers the mail and chat systems, so that they start with the client.
void RegisterSessionSystems(Qz::Core::Container& services, Qz::DeferredClient::ClientSystemManager& systems);

} // namespace Brackwen::Client
