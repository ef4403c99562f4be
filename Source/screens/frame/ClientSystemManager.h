#pragma once
// The long-lived parts of the client, which start and stop together.
//
//     auto systems = New<ClientSystemManager>(frameUpdates);
//     systems->Register(New<GameConstruct>(…));
//     systems->Initialize(isRestart);                 // each in the order of registration
//     systems->Shutdown(willRestart);                 // in the same order
//
// Systems that also implement IPerFrameUpdate or IPerFrameLateUpdate are called every frame.
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::DeferredClient {

class IClientSystem {
public:
    virtual ~IClientSystem() = default;
    virtual void RunOnceInitialization() = 0; // once per process, before any system's first start
    virtual void Initialize() = 0;            // at every start
    virtual void Shutdown(bool willRestart) = 0;
};

class IPerFrameUpdate {
public:
    virtual ~IPerFrameUpdate() = default;
    virtual int32_t Priority() const = 0;     // the highest goes first
    virtual void Update(float deltaTime) = 0; // seconds of the engine's time
};

class IPerFrameLateUpdate {
public:
    virtual ~IPerFrameLateUpdate() = default;
    virtual void LateUpdate() = 0; // after every Update
};

// Calls registered objects from the next frame on.
class IFrameUpdateRegistry {
public:
    virtual ~IFrameUpdateRegistry() = default;
    virtual void RegisterForUpdate(const Ref<IPerFrameUpdate>& tickable) = 0;
    virtual void RegisterForLateUpdate(const Ref<IPerFrameLateUpdate>& lateTickable) = 0;
    virtual void RemoveFromUpdate(const Ref<IPerFrameUpdate>& tickable) = 0;
    virtual void RemoveFromLateUpdate(const Ref<IPerFrameLateUpdate>& lateTickable) = 0;
};

class ClientSystemManager final : public Object {
public:
    explicit ClientSystemManager(Ref<IFrameUpdateRegistry> frameUpdateRegistry)
        : _frameUpdateRegistry(std::move(frameUpdateRegistry)) {}

    void Register(Ref<IClientSystem> clientSystem) { _registeredSystems.push_back(std::move(clientSystem)); }
    // If a system throws, the exception is passed on, and the systems after it aren't called.
    void Initialize(bool isRestart);
    void Shutdown(bool willRestart);

private:
    Ref<IFrameUpdateRegistry> _frameUpdateRegistry;
    std::vector<Ref<IClientSystem>> _registeredSystems;
};

} // namespace Qz::DeferredClient
