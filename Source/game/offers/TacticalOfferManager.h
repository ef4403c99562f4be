#pragma once
// Manages the player's active offers. An offer is activated by its triggers (OfferTrigger.h), by a live event, by a
// command, or by the server, which can target individual players. It expires at its end time.
//
//     sim->TacticalOfferManager()->ActivateOffer(proto);                        // for its default duration
//     sim->TacticalOfferManager()->ActivateOffer(proto, "welcome_event_7", endOfEvent);
//
// Each active offer has a unique id. By default, the id is the offer's name, so the same offer can't be active twice.
// Live events activate offers under separate ids.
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
struct TriggerOfferAlreadyClaimedEvent { // published when a one-time offer is triggered again
    ProtoRef<ProtoTacticalOffer> Offer;
};

class TacticalOfferManager final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    static constexpr const char* cLogChannel = "TacticalOfferManager";
    using OfferProto = Ref<ProtoTacticalOffer>;

    // An offer that the server has targeted at the player. It may start in the future.
    struct TargetedOffer {
        ProtoRef<ProtoTacticalOffer> ProtoRef;
        WeakRef<TacticalOffer> Offer; // null until the offer starts
        DateTime Start, End;
        static void Describe(DescriptionOf<TargetedOffer>& type);
    };

    static void Describe(DescriptionOf<TacticalOfferManager>& type);

    const Dictionary<std::string, Ref<TacticalOffer>>& TrackedOffers() const noexcept { return _trackedOffers; }
    // These functions return null if there is no such offer.
    Ref<TacticalOffer> GetTacticalOffer(const std::string& offerID) const;
    Ref<TacticalOffer> GetTacticalOffer(const OfferProto& proto) const;
    Ref<TacticalOffer> GetActiveTacticalOffer(const std::string& idOrName) const; // searches by id, then by name
    Ref<TacticalOffer> GetActiveTacticalOfferFromShopItem(const std::string& shopItem) const; // `shopItem` is a path

    // Activates an offer, which replaces any active offer with the same id. Returns null if the offer's content no
    // longer exists, if `endTime` has passed, or if the player has already had this one-time offer.
    Ref<TacticalOffer> ActivateOffer(const OfferProto& proto, const std::string& offerID, DateTime endTime);
    Ref<TacticalOffer> ActivateOffer(const OfferProto& proto);
    void DeactivateOffer(const std::string& offerID);

    // Returns the id of an offer that a live event activates. The same offer may also be active under its own name.
    static std::string OfferIDInEvent(const ProtoTacticalOffer& offer, const std::string& eventID);
    void ExtendOffersOfEvent(const std::string& eventID, DateTime endTime); // does nothing if `endTime` is earlier
    void DeactivateOffersOfEvent(const std::string& eventID);

    void StartSession(const JsonValue& targetedOffers);
    // Replaces the targeted offers, and ends those that the new data doesn't contain. Does nothing if the data is null.
    // {"some id": {"key": "welcome", "from": 1614816000000, "until": 1614823200000}}
    void UpdateTargetedOffers(const JsonValue& targetedOffers);

    // For testers. While subscriptions are disabled, triggers don't activate offers.
    void SetSubscriptionsEnabled(bool areEnabled);
    bool AreSubscriptionsEnabled() const noexcept { return DEBUG_SubscriptionsEnabled; }
    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    DateTime Now() const { return Sim()->Now().ToDateTime(); }
    void EndOffer(const Ref<TacticalOffer>& offer);
    void ActivateTargetedOffers();
    void RefreshNextDueTimer();

    Dictionary<std::string, Ref<TacticalOffer>> _trackedOffers;
    Dictionary<std::string, TargetedOffer> _targetedOffers;
    HashSet<int32_t> _activatedOneTimeOffers; // content ids
    std::optional<SimTimerID> _nextDueTimer;
    bool DEBUG_SubscriptionsEnabled = true;
};

} // namespace Brackwen::Sim::Meta
