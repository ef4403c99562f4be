#pragma once
// Handles links that open the game from outside. The operating system passes these links to the program. The program
// adds the link that it was started with to the container:
//
//     const auto link = New<LaunchLink>("tolvanebingo://coupon/SPRING");
//     services.AddInstance(link);
//     link->Url = "tolvanebingo://coupon/SUMMER";                              // another link, while the game runs
//
// Links are opened as soon as the player is in the lobby. If the client is about to restart after a long pause, they
// are opened after the restart.
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct LaunchLink final : Object {
    explicit LaunchLink(std::string url) : Url(std::move(url)) {}
    std::string Url; // empty once the link has been opened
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
    void OnLobbyEntered();
    static Task<> ReopenGift(Ref<Container> services, Ref<Sim::Proto::ProtoTacticalOffer> coupon);

    const WeakRef<Container> _services;
    bool _isSignedIn = false;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
