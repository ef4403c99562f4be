#pragma once
// Looks up the chat server and starts the chat whenever a player has been loaded.
//
//     systems->Register(New<ChatFlow>(RefTo(&services)));
//
// Chat isn't available offline.
#include "content/Names.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/SimulationHost.h"

namespace Brackwen::Client {

class ChatFlow final : public Object, public DeferredClient::IClientSystem {
public:
    explicit ChatFlow(const Ref<Container>& services) : _services(services) {}

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _subscriber.UnsubscribeAll(); }

private:
    void OnSimulationHosted(const DeferredClient::SimulationHostedEvent& event);
    static Task<> InitializeChatAsync(WeakRef<Container> services);

    const WeakRef<Container> _services;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
