#pragma once
// Links that open the game. The operating system passes them to the program. The program puts the link that it was
// started with into the container:
//
//     const auto link = New<LaunchLink>("tolvanebingo://coupon/SPRING");
//     services.AddInstance(link);
//     link->Url = "tolvanebingo://coupon/SUMMER";                              // another one, while the game runs
//
// Links are followed as soon as the player is in the lobby. If the client is about to restart after a long pause, they
// are followed after the restart.
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct LaunchLink final : Object {
    explicit LaunchLink(std::string url) : Url(std::move(url)) {}
    std::string Url; // empty once it was followed
};

class OutsideLinks final : public Object, public DeferredClient::IClientSystem, public DeferredClient::IPerFrameUpdate {
public:
    explicit OutsideLinks(Container& services) : _services(RefTo(&services)) {}
    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override;
    int32_t Priority() const override { return 0; }
    void Update(float) override;

private:
    void OnLobby();
    static Task<> FollowAgain(Ref<Container> services, Ref<Sim::Proto::ProtoTacticalOffer> coupon);

    const WeakRef<Container> _services;
    bool _isSignedIn = false;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
