#include "game/offers/TacticalOfferManager.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/time/MistakenEnd.h"
#include "simulation/Hierarchy.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

template<class... Args> static void LogDebug(std::string_view format, const Args&... args) {
    QzLogger::Log(TacticalOfferManager::cLogChannel, Utils::LoggingLevel::Debug, format, args...);
}

void TacticalOfferManager::TargetedOffer::Describe(DescriptionOf<TargetedOffer>& type) {
    using Self = TargetedOffer;
    type.Inside<TacticalOfferManager>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, ProtoRef, Offer, Start, End)
}

void TacticalOfferManager::Describe(DescriptionOf<TacticalOfferManager>& type) {
    using Self = TacticalOfferManager;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _trackedOffers, _targetedOffers, _activatedOneTimeOffers, _nextDueTimer,
            DEBUG_SubscriptionsEnabled)
    type.Method("GetTacticalOffer",
                static_cast<Ref<TacticalOffer> (Self::*)(const OfferProto&) const>(&Self::GetTacticalOffer), {"proto"});
    type.Method("GetTacticalOffer",
                static_cast<Ref<TacticalOffer> (Self::*)(const std::string&) const>(&Self::GetTacticalOffer),
                {"offerId"});
    QZ_EACH(QZ_PROPERTY, TrackedOffers)
}

template<class F> static Ref<TacticalOffer> FindOffer(const TacticalOfferManager& manager, const F& isWanted) {
    for (const auto& [id, offer] : manager.TrackedOffers())
        if (const Ref<ProtoTacticalOffer> proto = offer->Proto(); proto && isWanted(proto)) return offer;
    return {};
}
Ref<TacticalOffer> TacticalOfferManager::GetTacticalOffer(const std::string& offerID) const {
    const Ref<TacticalOffer>* offer = _trackedOffers.Find(offerID);
    return offer ? *offer : nullptr;
}
Ref<TacticalOffer> TacticalOfferManager::GetTacticalOffer(const OfferProto& proto) const {
    return FindOffer(*this, [&](const OfferProto& each) { return each == proto; });
}
Ref<TacticalOffer> TacticalOfferManager::GetActiveTacticalOffer(const std::string& idOrName) const {
    const Ref<TacticalOffer> offer = GetTacticalOffer(idOrName);
    return offer && offer->Proto()
               ? offer
               : FindOffer(*this, [&](const OfferProto& each) { return each->ProtoName() == idOrName; });
}
Ref<TacticalOffer> TacticalOfferManager::GetActiveTacticalOfferFromShopItem(const std::string& shopItem) const {
    return FindOffer(*this, [&](const OfferProto& each) { return each->Has(shopItem); });
}

Ref<TacticalOffer> TacticalOfferManager::ActivateOffer(const OfferProto& proto) {
    return proto ? ActivateOffer(proto, std::string(proto->ProtoName()), Now() + proto->DefaultDuration) : nullptr;
}

Ref<TacticalOffer> TacticalOfferManager::ActivateOffer(const OfferProto& proto, const std::string& offerID,
                                                       DateTime endTime) {
    if (!proto || endTime <= Now()) return {};
    if (proto->IsOneTimeOffer && !_activatedOneTimeOffers.Add(proto->ProtoID())) {
        LogDebug("Cannot reactivate one-time tactical offer '{0}' with ID '{1}'.", proto->ProtoName(), offerID);
        Publish(TriggerOfferAlreadyClaimedEvent{proto});
        return {};
    }
    LogDebug("Activating tactical offer '{0}' with ID '{1}'.", proto->ProtoName(), offerID);
    DeactivateOffer(offerID);
    // Handlers of TacticalOfferDeactivatedEvent may have activated the same offer again.
    if (const Ref<TacticalOffer> restarted = GetTacticalOffer(offerID)) {
        restarted->EndTime = endTime;
        RefreshNextDueTimer();
        return restarted;
    }
    const Ref<TacticalOffer> offer = AddChild(New<TacticalOffer>(proto, offerID, endTime));
    _trackedOffers[offerID] = offer;
    RefreshNextDueTimer();
    Publish(TacticalOfferActivatedEvent{offer});
    return offer;
}

void TacticalOfferManager::DeactivateOffer(const std::string& offerID) {
    const Ref<TacticalOffer> offer = GetTacticalOffer(offerID);
    if (!offer) return;
    const OfferProto proto = offer->Proto();
    LogDebug("De-activating tactical offer '{0}' with ID '{1}'.", proto ? proto->ProtoName() : "(null)", offerID);
    std::vector<std::string> targetedIDs;
    for (const auto& [id, targeted] : _targetedOffers)
        if (targeted.Offer.Lock() == offer) targetedIDs.push_back(id);
    for (const std::string& id : targetedIDs) _targetedOffers.Remove(id);
    EndOffer(offer);
}

std::string TacticalOfferManager::OfferIDInEvent(const ProtoTacticalOffer& offer, const std::string& eventID) {
    return Format("{0}_{1}", offer.ProtoName(), eventID);
}

static bool IsOfferOfEvent(const TacticalOffer& offer, const std::string& eventID) {
    const Ref<ProtoTacticalOffer> proto = offer.Proto();
    return proto && offer.OfferId == TacticalOfferManager::OfferIDInEvent(*proto, eventID);
}

void TacticalOfferManager::ExtendOffersOfEvent(const std::string& eventID, DateTime endTime) {
    for (const auto& [id, offer] : _trackedOffers)
        if (IsOfferOfEvent(*offer, eventID)) offer->EndTime = std::max(offer->EndTime, endTime);
    RefreshNextDueTimer();
}

void TacticalOfferManager::DeactivateOffersOfEvent(const std::string& eventID) {
    std::vector<std::string> offerIDs;
    for (const auto& [id, offer] : _trackedOffers)
        if (IsOfferOfEvent(*offer, eventID)) offerIDs.push_back(id);
    for (const std::string& id : offerIDs) DeactivateOffer(id);
}

void TacticalOfferManager::EndOffer(const Ref<TacticalOffer>& offer) {
    _trackedOffers.Remove(offer->OfferId);
    Publish(TacticalOfferDeactivatedEvent{offer});
    RemoveFromSimAndHierarchy(offer);
}

void TacticalOfferManager::StartSession(const JsonValue& targetedOffers) {
    std::vector<Ref<TacticalOffer>> offersWithoutContent;
    for (const auto& [id, offer] : _trackedOffers)
        if (!offer->Proto()) offersWithoutContent.push_back(offer);
    for (const Ref<TacticalOffer>& offer : offersWithoutContent) {
        QzLogger::LogWarning(cLogChannel, "Tracked offer with key {0} has a null Proto or is null, removing.",
                             offer->OfferId);
        EndOffer(offer);
    }
    UpdateTargetedOffers(targetedOffers);
    for (const auto& [id, offer] : _trackedOffers) offer->StartSession();
}

// Treats a missing time as 1970, and clamps other times to the range of DateTime, because an exception would prevent
// the player from entering the game.
static DateTime TimeOf(const JsonValue& entry, const char* key) {
    const int64_t last = DateTime::MaxValue.ToUnixMilliseconds();
    return DateTime::FromUnixMilliseconds(std::clamp<int64_t>(Json::GetValue<int64_t>(entry, key), 0, last));
}

void TacticalOfferManager::UpdateTargetedOffers(const JsonValue& targetedOffers) {
    if (!targetedOffers.Is<JsonObject>()) return;
    Dictionary<std::string, TargetedOffer> wanted;
    for (const auto& [id, entry] : targetedOffers.As<JsonObject>()) {
        const auto key = Json::GetValue<std::string>(entry, "key");
        const auto proto = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoTacticalOffer>(
            Proto::ProtoIDGen::FromPath("tactical_offers." + key));
        const DateTime end = TimeOf(entry, "until");
        if (IsMistakenEnd({cLogChannel, id, "until"}, end, Now())) {
            if (const TargetedOffer* known = _targetedOffers.Find(id)) wanted[id] = *known; // keep the previous end
            continue;
        }
        if (!proto)
            QzLogger::LogError(cLogChannel, "Left out '{0}': there is no 'tactical_offers.{1}'", id, key);
        else if (end <= Now())
            LogDebug("Ignoring targeted offer '{0}:{1}' because it expired in the past.", id, key);
        else
            wanted[id] = {proto, {}, TimeOf(entry, "from"), end};
    }
    for (const auto& [id, known] : std::exchange(_targetedOffers, {})) {
        const Ref<TacticalOffer> offer = known.Offer.Lock();
        TargetedOffer* next = wanted.Find(id);
        if (next && next->ProtoRef == known.ProtoRef) {
            next->Offer = known.Offer;
            if (offer) offer->EndTime = next->End;
        } else if (offer) {
            LogDebug("De-activating targeted offer '{0}' because it has {1}.", offer->OfferId,
                     targetedOffers[id].IsNull() ? "been cancelled" : "expired");
            EndOffer(offer);
        }
    }
    _targetedOffers = std::move(wanted);
    ActivateTargetedOffers();
    RefreshNextDueTimer();
}

// Activating an offer ends any active offer with the same id, so `_targetedOffers` can change during the loop. If
// several entries target the same offer, they run one after the other. Otherwise, each session would start the offer
// anew, and the player could get its items again.
void TacticalOfferManager::ActivateTargetedOffers() {
    std::vector<std::string> due;
    for (const auto& [id, targeted] : _targetedOffers)
        if (!targeted.Offer.Lock() && targeted.Start <= Now()) due.push_back(id);
    for (const std::string& id : due) {
        const TargetedOffer* targeted = _targetedOffers.Find(id);
        const auto isRunning = [&](const auto& entry) {
            return entry.second.ProtoRef == targeted->ProtoRef && entry.second.Offer.Lock();
        };
        if (!targeted || std::ranges::any_of(_targetedOffers, isRunning)) continue;
        const OfferProto proto = Current(targeted->ProtoRef);
        const Ref<TacticalOffer> offer =
            proto ? ActivateOffer(proto, std::string(proto->ProtoName()), targeted->End) : nullptr;
        if (TargetedOffer* begun = _targetedOffers.Find(id)) begun->Offer = offer;
    }
}

void TacticalOfferManager::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _nextDueTimer.reset();
    std::vector<std::string> expired;
    for (const auto& [id, offer] : _trackedOffers)
        if (offer->EndTime <= Now()) expired.push_back(id);
    for (const std::string& id : expired) DeactivateOffer(id);
    ActivateTargetedOffers();
    RefreshNextDueTimer();
}

// Uses a single timer for the next start or end of an offer.
void TacticalOfferManager::RefreshNextDueTimer() {
    const Ref<Simulation> sim = Sim();
    if (_nextDueTimer) sim->RemoveTimer(*std::exchange(_nextDueTimer, std::nullopt));
    DateTime next = DateTime::MaxValue;
    const auto consider = [&, now = Now()](DateTime time) {
        if (time > now) next = std::min(next, time);
    };
    for (const auto& [id, offer] : _trackedOffers) consider(offer->EndTime);
    for (const auto& [id, targeted] : _targetedOffers)
        if (!targeted.Offer.Lock()) consider(targeted.Start);
    if (next < DateTime::MaxValue) _nextDueTimer = sim->ScheduleTimer(next, RefTo(this));
}

void TacticalOfferManager::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim && _nextDueTimer) oldSim->RemoveTimer(*std::exchange(_nextDueTimer, std::nullopt));
}

void TacticalOfferManager::SetSubscriptionsEnabled(bool areEnabled) {
    DEBUG_SubscriptionsEnabled = areEnabled;
    Resubscribe();
}

void TacticalOfferManager::Listen(SimSubscriber& events) {
    using DCC::Shared::DCCUpdateLocalEvent;
    events.SubscribeGlobal(EventDispatcher(),
                           {this, [](TacticalOfferManager& self, const DCCUpdateLocalEvent&) { self.Resubscribe(); }});
    const auto all = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoCollection<ProtoTacticalOffer>>(
        HardCodedProtoIDs::TacticalOffersCategory);
    if (!all || !DEBUG_SubscriptionsEnabled) return;
    const Ref<MetaSimulation> sim = MetaSim();
    for (const OfferProto& proto : *all)
        for (const Ref<OfferTrigger>& trigger : proto->ActivationTriggers)
            trigger->Listen(events, sim, nullptr, [this, proto] { ActivateOffer(proto); });
}

} // namespace Brackwen::Sim::Meta
