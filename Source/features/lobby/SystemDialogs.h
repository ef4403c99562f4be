#pragma once
// The dialogs that the player can open from anywhere in the lobby, by the named actions of buttons:
//
//     show_settings (also during a round)      show_mailbox         request_name
//     show_social_profile, with a player's id
//
// The class also opens two by itself: the choice between two accounts, and the notice that the connection is lost while
// the player waits for the server. All this works until the lobby is left.
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SessionEvents.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class SystemDialogs final : public Object {
public:
    explicit SystemDialogs(Container& services);

private:
    void Open(const char* dialog, UILayerId layer, std::vector<TypeAndIntent> providers) const;
    void ShowProfile(const Value& player) const;
    void OnAnswerDelayed(const AnswerDelayedEvent& event);
    void ShowDelay(BrackwenStackPanelManager::Options options);
    static Task<> OfferRestart(WeakRef<SystemDialogs> dialogs, Ref<IClock> clock, int32_t notice);

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<ISimulationProvider<Sim::ZidorSim>> _rounds;
    ActionSubscriber _actions;
    Subscriber _subscriber;
    int32_t _delayNotice = BrackwenStackPanelManager::cNotOpened;
};

} // namespace Brackwen::Client
