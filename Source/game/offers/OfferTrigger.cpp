#include "game/offers/OfferTrigger.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/offers/TacticalOffer.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(EnumTriggerType, Unknown, PostLogin, PostZidorGame, StartZidorGameFailNotEnoughChips,
               DrawPowerupsCardsFailNotEnoughDiamonds, EnterPreZidor, PostLevelUp, VIPTierIncrease, OnActivate,
               AppFocused, PowerupExpired, EnterSlotsSelect, LeaveSlotsSelect, EnterClubs, LeaveClubs, EnterShop,
               ExitShop, ReenterPreZidor, Exit4cardGame, FourCardNoDaubHint, Carousel, Roundel)

void OfferTrigger::RegisterContexts() {
    for (const OfferEvent& event : OfferEvent::All()) Types::Register("BrackwenSim", {event.Kind.Context});
}

void OfferTrigger::Describe(DescriptionOf<OfferTrigger>& type) {
    ProtoDescription b(type);
    QZ_KEY(Trigger, "trigger");
    QZ_KEY(Event, "event");
    b.Field("Requirement", &OfferTrigger::Requirement).Mark(Serialization::SerializedField());
}

void OfferTrigger::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoComponent::InitFromJsonNode(services, json);
    const bool isMoment = json.ContainsChild("trigger");
    const OfferEvent* event = OfferEvent::Find(Event);
    if (!isMoment && !event) throw InvalidOperationException("Unable to parse offer trigger: " + json.Value().ToJson());
    if (isMoment) Event.clear();
    const ExpressionScope scope(services, isMoment ? &TypeOf<TacticalOfferContext>() : event->Kind.Context);
    json.GetValue("requirement", Requirement);
}

void OfferTrigger::Listen(SimSubscriber& events, const Ref<MetaSimulation>& sim, const Ref<TacticalOffer>& offer,
                          std::function<void()> action) const {
    if (Event.empty()) return;
    events.SubscribeGlobal(
        sim->EventDispatcher(),
        OfferEvent::Find(Event)->Kind.Handler([trigger = RefTo(this), sim = WeakRef<MetaSimulation>(sim),
                                               offer = WeakRef<TacticalOffer>(offer), endsOffer = offer != nullptr,
                                               action = std::move(action),
                                               isActing = false](const Ref<OfferTriggerContext>& context) mutable {
            // Without this check, an offer that is triggered by the start of any offer would restart itself forever.
            if (isActing) return;
            // The client also publishes events outside of commands, for its reports. The server doesn't, so such events
            // must not change the player's state.
            const Ref<MetaSimulation> metaSim = sim.Lock();
            if (!metaSim || !metaSim->IsProcessing()) return;
            context->Offer = offer.Lock();
            // Another trigger may have just ended the offer.
            if (endsOffer && (!context->Offer || !context->Offer->Sim())) return;
            context->SetSim(metaSim);
            if (trigger->Requirement && !trigger->Requirement->CheckRequirements(context)) return;
            const struct Acting {
                bool& isActing;
                ~Acting() { isActing = false; }
            } acting{isActing = true};
            action();
        }));
}

} // namespace Brackwen::Sim::Proto
