#pragma once
// Installs the services for the player's account, mail, chat and scoreboards, and for other players' profiles.
//
//     InstallSessionServices(services, {.Clock = clock, .MainThread = world.MainThread, .PlayerFolder = folder});
//     services->Resolve<IMailClient>()->GetMailAsync();
//
// To play online, the configuration needs an account server (accounts/AccountServer.h):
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
// Registers the systems of mail and chat, which start with the client.
void RegisterSessionSystems(Qz::Core::Container& services, Qz::DeferredClient::ClientSystemManager& systems);

} // namespace Brackwen::Client
