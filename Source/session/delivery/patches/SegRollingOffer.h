#pragma once
// Reports the player's progress in rolling offers to the server, and records the economy modifiers at each step, so
// that the promised rewards don't change.
//
//     New<SegRollingOffer>(actions, commands, {.Player = player, .Offers = offers});      // reports until destroyed
//
// Reports are sent when an offer starts or ends, and for the action "rolling_offer_send_user_attribute".
#include "core/events/Subscriber.h"
#include "game/offers/TacticalOfferManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/RollingOfferManager.h"

namespace Brackwen::Client {

struct RollingOfferServices {
    Ref<ISimulationProvider<MetaSimulation>> Player;
    Ref<RollingOfferManager> Offers;
};

class SegRollingOffer final : public Object {
public:
    SegRollingOffer(const Ref<UIActionRegistry>& actions, Ref<DeferredClient::CommandDispatcher> commands,
                    RollingOfferServices services);

private:
    void OnActivated(const TacticalOfferActivatedEvent& event);
    void SendUpdateUserAttribute(const Ref<Sim::TacticalOffer>& offer);
    RollingOfferUserAttribute GetOrCreateUserAttribute(const Sim::TacticalOffer& offer) const;

    const Ref<DeferredClient::CommandDispatcher> _commands;
    const RollingOfferServices _services;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
