#pragma once
// Fetches the player's loyalty points and VIP status. The game's server gets them from the account service. Nothing is
// fetched for guests, because they have no account.
//
//     corvath->FetchPlayerState();                                    // points and VIP status
//     const auto tiers = co_await corvath->FetchVIPConfig();          // only the first call sends a request
//     if (const auto status = corvath->CurrentStatusView) …           // latest VIP status; may be null
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "game/loyalty/Loyalty.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SharedValueFetcher.h"
#include "session/accounts/IAuthService.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class WyCorvathManager final : public Object, public DeferredClient::IClientSystem {
public:
    explicit WyCorvathManager(Container& services);

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override;

    void FetchPlayerState();
    Task<Ref<CorvathVIPConfigView>> FetchVIPConfig();
    int32_t BelwickPoints() const; // points in the VIP programme

    Ref<CorvathVIPCheckForEndOfStatusView> CurrentStatusView;

private:
    const Ref<DeferredClient::CommandDispatcher> _commands;
    const Ref<IAuthService> _auth;
    const Ref<SharedValueFetcher> _sharedValues;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    Ref<CorvathVIPConfigView> _config;
    const Ref<UIActionRegistry> _uiActions;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
