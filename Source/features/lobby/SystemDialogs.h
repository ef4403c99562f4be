#pragma once
// Opens the dialogs that are available everywhere in the lobby. Buttons request them with these UI actions:
//
//     show_settings (also during a round)      show_mailbox         request_name
//     show_social_profile, with a player's id
//
// Two other dialogs open automatically: the choice between two conflicting accounts, and the notice that the connection
// was lost while the player was waiting for the server. All dialogs are available until the player leaves the lobby.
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
    void ShowDelayNotice(BrackwenStackPanelManager::Options options);
    static Task<> OfferRestart(WeakRef<SystemDialogs> dialogs, Ref<IClock> clock, int32_t notice);

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<ISimulationProvider<Sim::ZidorSim>> _rounds;
    ActionSubscriber _actions;
    Subscriber _subscriber;
    int32_t _delayNotice = BrackwenStackPanelManager::cNotOpened;
};

} // namespace Brackwen::Client
