#pragma once
// Starts and stops the long-lived parts of the client together.
//
//     auto systems = New<ClientSystemManager>(frameUpdates);
//     systems->Register(New<GameConstruct>(…));
//     systems->Initialize(isRestart);                 // initializes all systems in registration order
//     systems->Shutdown(willRestart);                 // shuts them down in the same order
//
// Systems that also implement IPerFrameUpdate or IPerFrameLateUpdate are called every frame.
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::DeferredClient {

class IClientSystem {
public:
    virtual ~IClientSystem() = default;
    virtual void RunOnceInitialization() = 0; // called once per process, before any system is initialized
    virtual void Initialize() = 0;            // called on every start
    virtual void Shutdown(bool willRestart) = 0;
};

class IPerFrameUpdate {
public:
    virtual ~IPerFrameUpdate() = default;
    virtual int32_t Priority() const = 0;     // higher priorities are updated first
    virtual void Update(float deltaTime) = 0; // seconds of game time since the previous frame
};

class IPerFrameLateUpdate {
public:
    virtual ~IPerFrameLateUpdate() = default;
    virtual void LateUpdate() = 0; // called after all Updates of the frame
};

// Calls registered objects once per frame, starting with the next frame.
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
    // If a system throws, the exception is propagated and the remaining systems aren't called.
    void Initialize(bool isRestart);
    void Shutdown(bool willRestart);

private:
    Ref<IFrameUpdateRegistry> _frameUpdateRegistry;
    std::vector<Ref<IClientSystem>> _registeredSystems;
};

} // namespace Qz::DeferredClient
