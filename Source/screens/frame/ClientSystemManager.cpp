#include "screens/frame/ClientSystemManager.h"

namespace Qz::DeferredClient {

void ClientSystemManager::Initialize(bool isRestart) {
    if (!isRestart)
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
