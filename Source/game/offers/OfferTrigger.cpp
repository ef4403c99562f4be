#include "game/offers/OfferTrigger.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"
#include "game/loot/LootEvents.h"
#include "game/loot/RewardsReport.h"
#include "game/offers/TacticalOffer.h"
#include "game/player/PlayerEvents.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/store/IAPCommands.h"
#include "game/store/Shop.h"
#include "game/store/StoreItemPurchasedEvent.h"
#include "game/time/CalendarEvents.h"
#include "game/triggers/EventKind.h"
#include "game/zidor/meta/GameChoices.h"
#include "runtime/types/Types.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

OfferTriggerContext::OfferTriggerContext() = default;
OfferTriggerContext::~OfferTriggerContext() = default;

void OfferTriggerContext::Describe(DescriptionOf<OfferTriggerContext>& type) {
    type.Base<MetaSimContext>();
    type.Property("Shop", &OfferTriggerContext::Shop);
    type.Field("Offer", &OfferTriggerContext::Offer);
}

Ref<Store::Shop> OfferTriggerContext::Shop() const { return Sim()->Shop(); }

QZ_ENUMERATION(EnumTriggerType, Unknown, PostLogin, PostZidorGame, StartZidorGameFailNotEnoughChips,
               DrawPowerupsCardsFailNotEnoughDiamonds, EnterPreZidor, PostLevelUp, VIPTierIncrease, OnActivate,
               AppFocused, PowerupExpired, EnterSlotsSelect, LeaveSlotsSelect, EnterClubs, LeaveClubs, EnterShop,
               ExitShop, ReenterPreZidor, Exit4cardGame, FourCardNoDaubHint, Carousel, Roundel)

namespace {

struct OfferEvent {
    std::string_view name; // in the content
    EventKind<OfferTriggerContext> kind;
};

template<class TEvent> OfferEvent EventOf(std::string_view name) {
    return {name, EventKind<OfferTriggerContext>::Of<TEvent>()};
}

std::span<const OfferEvent> Events() {
    static const OfferEvent sEvents[] = {
        EventOf<Adventures::AdventurePointUnlockedEvent>("AdventurePointUnlockedEvent"),
        EventOf<GlobalPowerupDeactivatedEvent>("GlobalPowerupDeactivatedEvent"),
        EventOf<RewardsReportGenerated>("RewardsReportGenerated"),
        EventOf<PlayerLevelUpEvent>("PlayerLevelUpEvent"),
        EventOf<StoreItemPurchasedEvent>("StoreItemPurchaedEvent"), // so it stands in the content
        EventOf<StoreItemPurchasedEvent>("StoreItemPurchasedEvent"),
        EventOf<IAP::PurchaseFlowFinishSuccessful>("PurchaseFlowFinishSuccessful"),
        EventOf<FourCardsNoDaubHintEvent>("FourCardNoDaubHint"),
        EventOf<NotEnoughResourcesEvent>("NotEnoughResourcesEvent"),
        EventOf<ResourceGrantedEvent>("ResourceGrantedEvent"),
        EventOf<NewDayEvent>("NewDayEvent"),
        EventOf<NewWeekEvent>("NewWeekEvent"),
    };
    return sEvents;
}

const OfferEvent* FindEvent(std::string_view name) {
    const auto found = std::ranges::find(Events(), name, &OfferEvent::name);
    return found == Events().end() ? nullptr : &*found;
}

} // namespace

void OfferTrigger::RegisterContexts() {
    for (const OfferEvent& event : Events()) Types::Register("BrackwenSim", {event.kind.Context});
}

void OfferTrigger::Describe(DescriptionOf<OfferTrigger>& type) {
    ProtoDescription b(type);
    KEY(Trigger, "trigger");
    KEY(Event, "event");
    b.Field("Requirement", &OfferTrigger::Requirement).Mark(Serialization::SerializedField());
}

void OfferTrigger::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoComponent::InitFromJsonNode(services, json);
    const bool isMoment = json.ContainsChild("trigger");
    const OfferEvent* event = FindEvent(Event);
    if (!isMoment && !event) throw InvalidOperationException("Unable to parse offer trigger: " + json.ToJson());
    if (isMoment) Event.clear();
    const ExpressionScope scope(services, isMoment ? &TypeOf<TacticalOfferContext>() : event->kind.Context);
    json.GetValue("requirement", Requirement);
}

void OfferTrigger::Listen(SimSubscriber& events, const Ref<MetaSimulation>& sim, const Ref<TacticalOffer>& offer,
                          std::function<void()> act) const {
    if (Event.empty()) return;
    events.SubscribeGlobal(
        sim->EventDispatcher(),
        FindEvent(Event)->kind.Handler([trigger = RefTo(this), sim = WeakRef<MetaSimulation>(sim),
                                        offer = WeakRef<TacticalOffer>(offer), isEnd = offer != nullptr,
                                        act = std::move(act)](const Ref<OfferTriggerContext>& context) {
            context->Offer = offer.Lock();
            if (isEnd && (!context->Offer || !context->Offer->Sim())) return; // another trigger has ended it just now
            context->SetSim(sim.Lock());
            if (!trigger->Requirement || trigger->Requirement->CheckRequirements(context)) act();
        }));
}

} // namespace Brackwen::Sim::Proto
