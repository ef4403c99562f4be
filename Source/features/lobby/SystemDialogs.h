#pragma once
// The dialogs that the player can open from anywhere in the lobby, by the named actions of buttons:
//
//     show_settings (also during a round)      show_mailbox         request_name
//     show_social_profile, with a player's id
//
// and the choice between two accounts, which comes by itself. They end with the lobby.
#include "features/MetaServices.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class SystemDialogs final : public Object {
public:
    explicit SystemDialogs(Container& services);

private:
    void Open(const char* dialog, UILayerId layer, std::vector<TypeAndIntent> providers) const;
    void ShowProfile(const Value& player) const;

    const MetaServices _services;
    const Ref<ISimulationProvider<Sim::ZidorSim>> _rounds;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
