#pragma once
// When an offer begins, ends, or shows its popup: at a moment of the client, or when something happens to the player.
//
//     "popup_triggers": [{"trigger": "PostLogin"}],
//     "activation_triggers": [{"event": "PlayerLevelUpEvent",
//                              "requirement": {"exp": "Event.PreviousLevel < 10 && Sim.Player.Level >= 10"}}]
//
// An object of the simulation listens in its Listen():
//
//     trigger->Listen(events, sim, offer, [] { … });          // called whenever it happens and the requirement is met
//
// OfferEvents.cpp lists the events that there are.
#include "game/ProtoRequirement.h"
#include "game/offers/OfferEvents.h"
#include "simulation/SimSubscriber.h"

namespace Brackwen::Sim::Proto {

// The moments of the client.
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

    // Does nothing for a moment of the client.
    void Listen(SimSubscriber& events, const Ref<MetaSimulation>& sim, const Ref<TacticalOffer>& offer,
                std::function<void()> act) const;
    static void RegisterContexts(); // so that content that is loaded finds them by name

    EnumTriggerType Trigger = EnumTriggerType::Unknown;
    std::string Event;                    // empty if `Trigger` is set
    Ref<AnyProtoRequirement> Requirement; // may be missing
};

} // namespace Brackwen::Sim::Proto
