#pragma once
// Defines when an offer starts, ends, or shows its popup: either at a certain moment in the client, such as after
// login, or when an event occurs in the player's simulation.
//
//     "popup_triggers": [{"trigger": "PostLogin"}],
//     "activation_triggers": [{"event": "PlayerLevelUpEvent",
//                              "requirement": {"exp": "Event.PreviousLevel < 10 && Sim.Player.Level >= 10"}}]
//
// Simulation objects subscribe to a trigger in their Listen():
//
//     trigger->Listen(events, sim, offer, [] { … });   // called if the event occurs and the requirement is met
//
// OfferEvents.cpp lists the events.
#include "game/ProtoRequirement.h"
#include "game/offers/OfferEvents.h"
#include "simulation/SimSubscriber.h"

namespace Brackwen::Sim::Proto {

// Moments in the client at which an offer may show its popup.
enum class EnumTriggerType : int32_t {
    Unknown = -1,
    PostLogin,
    PostZidorGame,
    StartZidorGameFailNotEnoughChips,
    DrawPowerupsCardsFailNotEnoughDiamonds,
    EnterPreZidor,
    PostLevelUp,
    VIPTierIncrease,
    OnActivate,
    AppFocused,
    PowerupExpired,
    EnterSlotsSelect,
    LeaveSlotsSelect,
    EnterClubs,
    LeaveClubs,
    EnterShop,
    ExitShop,
    ReenterPreZidor,
    Exit4cardGame,
    FourCardNoDaubHint,
    Carousel,
    Roundel,
};
void Describe(DescriptionOf<EnumTriggerType>& type);

class OfferTrigger final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<OfferTrigger>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override { return {Requirement}; }

    // Does nothing if the trigger specifies a moment in the client instead of an event.
    void Listen(SimSubscriber& events, const Ref<MetaSimulation>& sim, const Ref<TacticalOffer>& offer,
                std::function<void()> action) const;
    static void RegisterContexts(); // registers the context types, so that loaded content can find them by name

    EnumTriggerType Trigger = EnumTriggerType::Unknown;
    std::string Event;                    // empty if `Trigger` is set
    Ref<AnyProtoRequirement> Requirement; // may be null
};

} // namespace Brackwen::Sim::Proto
