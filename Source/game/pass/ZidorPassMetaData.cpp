#include "game/pass/ZidorPassMetaData.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/LootEvents.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/ShopCommands.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(PassPointsEarnedEvent, PassPoints, QzID, ZidorPassEventId, ZidorPass, PassUserSegment, Premium,
          PurchaseTimeStamp)

void ZidorPassMetaData::Describe(DescriptionOf<ZidorPassMetaData>& type) {
    using Self = ZidorPassMetaData;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _currentActiveZidorPass, _eventID, _unlockedFeature, _purchaseGoldenTimestamp,
            _passPurchaseQuantity)
    type.Property("ActivePass", &Self::ActivePass);
    type.Property("Activated", &Self::Activated);
    type.Property("EventId", &Self::EventId);
    type.Property("PassPoints", &Self::PassPoints);
    type.Property("IsPremium", &Self::IsPremium);
    type.Property("UnlockedFeature", &Self::UnlockedFeature);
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

bool ZidorPassMetaData::UnlockedFeature() const {
    if (_unlockedFeature) return true;
    const auto misc = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    return misc && MetaSim()->Player()->Level() >= misc->ZidorPassLevelUnlock;
}

void ZidorPassMetaData::OnActivate(const ProtoRef<Proto::ProtoZidorPass>& pass, const std::string& eventID) {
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

void ZidorPassMetaData::OnResourceGranted(const ResourceGrantedEvent& grant) {
    const Ref<Proto::ProtoZidorPass> pass = ActivePass();
    if (!pass || grant.Proto != pass->PassPointResource || PassPoints() < 1) return;
    const ZidorPassTelemetryEventData data = *GetTelemetryEventData();
    Publish(PassPointsEarnedEvent{PassPoints(), MetaSim()->Player()->QzID(), _eventID, pass, data.PassUserSegment,
                                  data.IsPremium ? 1 : 0, data.PassPurchaseTimestamp});
}

std::optional<ZidorPassTelemetryEventData> ZidorPassMetaData::GetTelemetryEventData() const {
    const Ref<Proto::ProtoZidorPass> pass = ActivePass();
    if (!pass) return {};
    const Proto::ProtoZidorPass::Level level = pass->LevelAt(PassPoints());
    const bool isPastMilestones = !pass->MileStones.empty() && level.MileStones == std::ssize(pass->MileStones);
    return ZidorPassTelemetryEventData{
        .PassSeason = pass->ZidorPassSeasonId.empty() ? _eventID : pass->ZidorPassSeasonId,
        .PassUserSegment = TextOf(pass->SegmentId),
        .PassPurchaseTimestamp = _purchaseGoldenTimestamp ? TextOf(*_purchaseGoldenTimestamp) : "",
        .IsPremium = IsPremium(),
        .IsExtraMilestone = IsPremium() && isPastMilestones,
        .CurrentPassLevel = level.MileStones + level.BonusTiers + 1,
        .NextLevelGoal = level.NextLevelGoal,
        .CurrentProgress = PassPoints()};
}

} // namespace Brackwen::Sim::Meta
