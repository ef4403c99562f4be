#include "client/frame/ClientSystemManager.h"

#include <utility>

namespace Qz::DeferredClient {

// A restart makes a new manager and new systems, but what was done for the process stays done.
static bool sWasEverInitialized = false;

void ClientSystemManager::Initialize() {
    if (!std::exchange(sWasEverInitialized, true))
        for (const Ref<IClientSystem>& system : _registeredSystems) system->RunOnceInitialization();
    for (const Ref<IClientSystem>& system : _registeredSystems) {
        if (const auto tickable = system.As<IPerFrameUpdate>()) _frameUpdateRegistry->RegisterForUpdate(tickable);
        if (const auto tickable = system.As<IPerFrameLateUpdate>())
            _frameUpdateRegistry->RegisterForLateUpdate(tickable);
        system->Initialize();
    }
}

void ClientSystemManager::Shutdown(bool willRestart) {
    for (const Ref<IClientSystem>& system : _registeredSystems) system->Shutdown(willRestart);
}

} // namespace Qz::DeferredClient
