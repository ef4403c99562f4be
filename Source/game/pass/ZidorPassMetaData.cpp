#include "game/pass/ZidorPassMetaData.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/ExcessLoot.h"
#include "game/loot/LootEvents.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(PassPointsEarnedEvent, PassPoints, QzID, ZidorPassEventId, ZidorPass, PassUserSegment, Premium,
          PurchaseTimeStamp)

void PassSeason::Describe(DescriptionOf<PassSeason>& type) {
    using Self = PassSeason;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, EventId, Pass, PassPoints, IsPremium)
}

void ZidorPassMetaData::Describe(DescriptionOf<ZidorPassMetaData>& type) {
    using Self = ZidorPassMetaData;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _currentActiveZidorPass, _eventID, _lastSeason, _unlockedFeature,
            _purchaseGoldenTimestamp, _passPurchaseQuantity)
    QZ_EACH(QZ_PROPERTY, ActivePass, Activated, EventId, PassPoints, IsPremium, UnlockedFeature, PassPurchaseQuantity,
            PurchaseGoldenTimestamp, UnlockedLevel)
    type.Field("CurrentActiveZidorPass", &Self::_currentActiveZidorPass);
    QZ_EACH(QZ_METHOD, IsPremiumIn)
}

int32_t ZidorPassMetaData::AmountOf(const ProtoRef<Proto::ProtoResource>& resource) const {
    const Ref<Resource> amount = MetaSim()->Resources()->Find(resource.ProtoID());
    return amount ? amount->Current() : 0;
}
int32_t ZidorPassMetaData::PassPoints() const {
    const Ref<Proto::ProtoZidorPass> pass = ActivePass();
    return pass ? AmountOf(pass->PassPointResource) : 0;
}
bool ZidorPassMetaData::IsPremium() const {
    const Ref<Proto::ProtoZidorPass> pass = ActivePass();
    return pass && AmountOf(pass->GoldenPassResource) > 0;
}
bool ZidorPassMetaData::IsGoldenPassOffer(const std::string& shopItem) const {
    const Ref<Proto::ProtoZidorPass> pass = ActivePass();
    return pass && pass->GoldenPassOffer && pass->GoldenPassOffer->Has(shopItem);
}

int32_t ZidorPassMetaData::UnlockedLevel() const {
    const auto misc = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    return misc ? misc->ZidorPassLevelUnlock : INT32_MAX;
}
bool ZidorPassMetaData::UnlockedFeature() const {
    return _unlockedFeature || MetaSim()->Player()->Level() >= UnlockedLevel();
}

std::optional<PassSeason> ZidorPassMetaData::LastSeason() const {
    std::optional<PassSeason> season = _lastSeason;
    if (season) season->Pass = Current(season->Pass);
    return season && season->Pass ? season : std::nullopt; // a patch may have removed the pass
}
std::optional<PassSeason> ZidorPassMetaData::SeasonOf(const std::string& eventID) const {
    if (Activated() && eventID == _eventID) return PassSeason{_eventID, ActivePass(), PassPoints(), IsPremium()};
    std::optional<PassSeason> last = LastSeason();
    return last && last->EventId == eventID ? last : std::nullopt;
}
bool ZidorPassMetaData::IsPremiumIn(const std::string& eventID) const {
    const std::optional<PassSeason> season = SeasonOf(eventID);
    return season && season->IsPremium;
}

// If the player has earned no points, there is nothing left to claim, so `_lastSeason` is kept. This allows players who
// return after months to claim the rewards of the last season that they played in.
void ZidorPassMetaData::OnDeactivate() {
    if (PassPoints() > 0) _lastSeason = SeasonOf(_eventID);
    _currentActiveZidorPass = {};
}

void ZidorPassMetaData::OnActivate(const ProtoRef<Proto::ProtoZidorPass>& pass, const std::string& eventID) {
    if (eventID != _eventID) OnDeactivate(); // the previous season may still be running
    _unlockedFeature = UnlockedFeature();
    _purchaseGoldenTimestamp.reset();
    _currentActiveZidorPass = pass;
    _eventID = eventID;
}

bool ZidorPassMetaData::IsTakenOverFrom(const std::string& eventID) const {
    const Ref<ScheduledEvent>* running = MetaSim()->EventScheduler()->Events().Find(_eventID);
    return eventID != _eventID && running && (*running)->IsActive();
}

void ZidorPassMetaData::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(),
                           [this](const PlayerLevelUpEvent&) { _unlockedFeature = UnlockedFeature(); });
    events.SubscribeGlobal(EventDispatcher(), {this, &ZidorPassMetaData::OnPurchase});
    events.SubscribeGlobal(EventDispatcher(), {this, &ZidorPassMetaData::OnResourceGranted});
}

void ZidorPassMetaData::OnPurchase(const PurchaseShopItemCompletedEvent& purchase) {
    if (!IsGoldenPassOffer(purchase.Item->UniqueID())) return;
    _purchaseGoldenTimestamp = Sim()->Now().ToDateTime();
    ++_passPurchaseQuantity;
}

bool ZidorPassMetaData::IsOfferOfLastSeason(const std::string& offerID) const {
    const std::optional<PassSeason> last = LastSeason();
    const Ref<ProtoTacticalOffer> offer = last ? last->Pass->GoldenPassOffer.Proto() : nullptr;
    return offer && offerID == TacticalOfferManager::OfferIDInEvent(*offer, last->EventId);
}

// If the player started the payment in the last season, and reached a milestone there, the golden pass is applied to
// that season instead of the current season.
void ZidorPassMetaData::MoveGoldenPassToLastSeason() {
    const std::optional<PassSeason> last = LastSeason();
    if (!last || last->IsPremium || last->Pass->LevelAt(last->PassPoints).MileStones == 0) return;
    if (last->EventId == _eventID) return; // the current season ended by mistake and was restarted
    const Ref<ProtoTacticalOffer> offer = last->Pass->GoldenPassOffer.Proto();
    if (!offer) return;
    for (const ProtoRef<ProtoShopItem>& sold : offer->ShopItems()) {
        const Ref<ProtoShopItem> item = Current(sold);
        const auto* payment = item ? MetaSim()->IAPPersistence()->GetUnclaimedTransaction(item->ProtoPath()) : nullptr;
        if (!payment || !IsOfferOfLastSeason(payment->OfferName)) continue;
        _lastSeason->IsPremium = true;
        const ProtoRef<Proto::ProtoResource> goldenPass = ActivePass()->GoldenPassResource;
        MetaSim()->Resources()->At(goldenPass.ProtoID())->SetStackCount(0);
        MetaSim()->Publish(ResourceGrantedEvent{.Proto = goldenPass, .Amount = -1, .IsSendAnalytic = false});
        if (const auto next = MetaSim()->TacticalOfferManager()->GetTacticalOffer(offer)) next->RefundPurchase(item);
        return;
    }
}

void ZidorPassMetaData::OnResourceGranted(const ResourceGrantedEvent& grant) {
    if (const Ref<Proto::ProtoZidorPass> pass = ActivePass()) {
        if (grant.Proto == pass->PassPointResource) ReportPoints();
        if (grant.Proto == pass->GoldenPassResource && grant.Amount > 0) MoveGoldenPassToLastSeason();
        return;
    }
    // The payment for a golden pass can arrive between two seasons, and the next season would remove the pass. The pass
    // is therefore applied to the last season. If the player didn't reach a milestone there, the pass is exchanged for
    // other rewards, like a surplus pass.
    if (grant.Amount <= 0 || _eventID.empty()) return;
    const std::optional<PassSeason> last = SeasonOf(_eventID);
    if (last && grant.Proto == last->Pass->GoldenPassResource && last->Pass->LevelAt(last->PassPoints).MileStones > 0)
        _lastSeason->IsPremium = true;
    else if (grant.Proto.ProtoID() == HardCodedProtoIDs::Resources::GoldenPass)
        GrantExcessLoot(*MetaSim(), grant.Proto.Proto(), grant.Amount);
}

void ZidorPassMetaData::ReportPoints() {
    const Ref<Proto::ProtoZidorPass> pass = ActivePass();
    if (!pass || PassPoints() < 1) return;
    const ZidorPassTelemetryEventData data = *GetTelemetryEventData();
    MetaSim()->Publish(PassPointsEarnedEvent{PassPoints(), MetaSim()->Player()->QzID(), _eventID, pass,
                                             data.PassUserSegment, data.IsPremium ? 1 : 0, data.PassPurchaseTimestamp});
}

std::optional<ZidorPassTelemetryEventData> ZidorPassMetaData::GetTelemetryEventData(const std::string& eventID) const {
    const std::optional<PassSeason> season = SeasonOf(eventID);
    if (!season) return {};
    const Ref<Proto::ProtoZidorPass> pass = season->Pass.Proto();
    const Proto::ProtoZidorPass::Level level = pass->LevelAt(season->PassPoints);
    const bool isPastMilestones = !pass->MileStones.empty() && level.MileStones == std::ssize(pass->MileStones);
    return ZidorPassTelemetryEventData{
        .PassSeason = pass->ZidorPassSeasonId.empty() ? eventID : pass->ZidorPassSeasonId,
        .PassUserSegment = TextOf(pass->SegmentId),
        .PassPurchaseTimestamp =
            _purchaseGoldenTimestamp && eventID == _eventID ? TextOf(*_purchaseGoldenTimestamp) : "",
        .IsPremium = season->IsPremium,
        .IsExtraMilestone = season->IsPremium && isPastMilestones,
        .CurrentPassLevel = level.MileStones + level.BonusTiers + 1,
        .NextLevelGoal = level.NextLevelGoal,
        .CurrentProgress = season->PassPoints};
}

} // namespace Brackwen::Sim::Meta
