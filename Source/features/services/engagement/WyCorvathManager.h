#pragma once
// Fetches what the player's account and the loyalty backend know about the player. The game's server asks them; guests
// have no account.
//
//     corvath->FetchPlayerState();                                    // points and VIP status
//     const auto tiers = co_await corvath->FetchVIPConfig();          // asked for once
//     if (const auto status = corvath->CurrentStatusView) …           // the latest; may be missing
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
