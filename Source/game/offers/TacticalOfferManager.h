#pragma once
// The player's active offers. They are started by their triggers (OfferTrigger.h), by live events, by commands, or
// because the server has chosen the player for one. They end on time.
//
//     sim->TacticalOfferManager()->ActivateOffer(proto);                        // for as long as its content says
//     sim->TacticalOfferManager()->ActivateOffer(proto, "welcome_event_7", endOfEvent);
//
// Offers are identified by ids. By default that is the name of the offer, so there is only one of each; live events add
// offers with ids of their own.
#include "game/offers/TacticalOffer.h"
#include "runtime/collections/HashSet.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Meta {

struct TacticalOfferActivatedEvent {
    Ref<Meta::TacticalOffer> TacticalOffer;
};
struct TacticalOfferDeactivatedEvent {
    Ref<Meta::TacticalOffer> TacticalOffer;
};
struct TriggerOfferAlreadyClaimedEvent { // a one-time offer was triggered again
    ProtoRef<ProtoTacticalOffer> Offer;
};

class TacticalOfferManager final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    static constexpr const char* cLogChannel = "TacticalOfferManager";
    using OfferProto = Ref<ProtoTacticalOffer>;

    // An offer for which the server has chosen the player. It may start later.
    struct TargetedOffer {
        ProtoRef<ProtoTacticalOffer> ProtoRef;
        WeakRef<TacticalOffer> Offer; // null until it has started
        DateTime Start, End;
        static void Describe(DescriptionOf<TargetedOffer>& type);
    };

    static void Describe(DescriptionOf<TacticalOfferManager>& type);

    const Dictionary<std::string, Ref<TacticalOffer>>& TrackedOffers() const noexcept { return _trackedOffers; }
    // Null if there is none.
    Ref<TacticalOffer> GetTacticalOffer(const std::string& offerID) const;
    Ref<TacticalOffer> GetTacticalOffer(const OfferProto& proto) const;
    Ref<TacticalOffer> GetActiveTacticalOffer(const std::string& idOrName) const; // the first one with that name
    Ref<TacticalOffer> GetActiveTacticalOfferFromShopItem(const std::string& shopItem) const; // by the item's path

    // Replaces an active offer with the same id. Null if the content is gone, if the end has passed, or if the player
    // has already had a one-time offer.
    Ref<TacticalOffer> ActivateOffer(const OfferProto& proto, const std::string& offerID, DateTime endTime);
    Ref<TacticalOffer> ActivateOffer(const OfferProto& proto);
    void DeactivateOffer(const std::string& offerID);

    // The id of an offer that a live event starts. The same offer may also be active under its own name.
    static std::string OfferIDInEvent(const ProtoTacticalOffer& offer, const std::string& eventID);
    void DeactivateOffersOfEvent(const std::string& eventID);

    void StartSession(const JsonValue& targetedOffers);
    // {"some id": {"key": "welcome", "from": 1614816000000, "until": 1614823200000}}. Offers that are missing there
    // end. Null changes nothing.
    void UpdateTargetedOffers(const JsonValue& targetedOffers);

    // For testers. While they are disabled, no trigger starts an offer.
    void SetSubscriptionsEnabled(bool areEnabled);
    bool AreSubscriptionsEnabled() const noexcept { return DEBUG_SubscriptionsEnabled; }
    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    DateTime Now() const { return Sim()->Now().ToDateTime(); }
    void End(const Ref<TacticalOffer>& offer);
    void ActivateTargetedOffers();
    void RefreshNextDueTimer();

    Dictionary<std::string, Ref<TacticalOffer>> _trackedOffers;
    Dictionary<std::string, TargetedOffer> _targetedOffers;
    HashSet<int32_t> _activatedOneTimeOffers; // ids of their content
    std::optional<SimTimerID> _nextDueTimer;
    bool DEBUG_SubscriptionsEnabled = true;
};

} // namespace Brackwen::Sim::Meta
