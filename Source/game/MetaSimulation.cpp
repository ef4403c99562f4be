#include "game/MetaSimulation.h"

#include "content/compiler/ProtoDataStore.h"
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/leagues/Leagues.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/Popups.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/Gacha.h"
#include "game/loot/LootContainerManager.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/providers/LootAccumulator.h"
#include "game/loyalty/Loyalty.h"
#include "game/mail/Mailbox.h"
#include "game/messages/MOTDManager.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/BattlePass.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/ABMetaData.h"
#include "game/player/FriendsList.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupInventory.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/FreePortal.h"
#include "game/rewards/RewardedVideo.h"
#include "game/rewards/TimeBonus.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/TelemetryEventListener.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "simulation/telemetry/TelemetryReceiver.h"

namespace Brackwen::Sim::Meta {

namespace Resources = HardCodedProtoIDs::Resources;

const DeferredSim::SimID& MetaSimulation::SimID() {
    static const DeferredSim::SimID sID("meta_sim");
    return sID;
}

void MetaSimulation::Describe(DescriptionOf<MetaSimulation>& type) {
    using Serialization::SerializedField;
    type.Base<TutorialSimulation>().Implements<ISimContext<MetaSimulation>>().Implements<IRandomContext>();
    type.Mark(Serialization::SerializedType().TypeID(0xE0AF8524)); // stored states contain this id, so never change it
    type.Field("_version", &MetaSimulation::_version).Mark(SerializedField());
    type.Property("Version", &MetaSimulation::Version);
    type.Property("TimeSinceInstall", &MetaSimulation::TimeSinceInstall);
    type.Property("DaysSinceInstall", &MetaSimulation::DaysSinceInstall);
    type.Method("TimeTillResourceRefill", &MetaSimulation::TimeTillResourceRefill, {"protoResource"});
    type.Method("TimeTillNextResource", &MetaSimulation::TimeTillNextResource, {"protoResource"});
    type.Method("TimeTillNextNewPlayerNotification", &MetaSimulation::TimeTillNextNewPlayerNotification, {"hours"});
    type.Method("TimeTillNextDaubHintExpireNotification", &MetaSimulation::TimeTillNextDaubHintExpireNotification);
    type.Method("DaubHintAboutToExpire", &MetaSimulation::DaubHintAboutToExpire, {"minuteThreshold"});
#define MEMBER(TYPE, FIELD, NAME)                                                                                      \
    type.Field(#FIELD, &MetaSimulation::FIELD).Mark(SerializedField());                                                \
    type.Property(#NAME, &MetaSimulation::NAME);
    QZ_META_SIM_OBJECTS(MEMBER)
#undef MEMBER
    // Expressions use the first name. The second name is older, and is used in stored data.
#define VALUE(NAME, STORED)                                                                                            \
    type.Field(#NAME, &MetaSimulation::NAME);                                                                          \
    type.Field(#STORED, &MetaSimulation::NAME).Mark(SerializedField());
    VALUE(StaticDataHash, _staticDataHash)
    VALUE(DynamicDataHash, _dynamicDataHash)
    VALUE(SegmentedInfo, _segmentedInfo)
    VALUE(InitialSessionDate, _initialSessionDate)
    VALUE(LatestSessionDate, _latestSessionDate)
    VALUE(TotalDaysPlayed, _totalDaysPlayed)
    VALUE(TotalSessionsPlayed, _totalSessionsPlayed)
    VALUE(ClientVersion, _clientVersion)
    VALUE(ServerVersion, _serverVersion)
    VALUE(FirstSessionTime, _firstSessionTime)
    VALUE(FirstInstallTime, _firstInstallTime)
    VALUE(FirstFBConnectTime, _firstFBConnectTime)
    VALUE(CorvathSupportCode, _corvathSupportCode)
    VALUE(AverageIap2Week, _averageIap2Week)
    VALUE(ChipSpent, _chipSpent)
    VALUE(DailyCard, _dailyCard)
    VALUE(UnreadMailCount, _unreadMailCount)
    VALUE(HasClaimedNotificationPermissionReward, _hasClaimedNotificationPermissionReward)
    VALUE(HasClaimedFacebookReward, _hasClaimedFacebookReward)
    VALUE(HasClaimedTimeBonus, _hasClaimedTimeBonus)
    VALUE(HasClaimedAdMonetizationRewardedVideo, _hasClaimedAdMonetizationRewardedVideo)
    VALUE(ClubZidorScheduledResetTime, _clubZidorScheduledResetTime)
    VALUE(LastStickerRequestTime, _lastStickerRequestTime)
    VALUE(Titles, _titles)
    VALUE(PendingLootContainers, _pendingLootContainers)
    VALUE(UnopenedPrizeBoxes, _unopenedPrizeBoxes)
    VALUE(PrizeBoxSources, _prizeBoxSources)
    VALUE(GachaRollCounts, _gachaRollCounter)
    VALUE(ClaimedFulfillmentQuests, _claimedFilfillmentQuests)
    VALUE(EventLootTables, _eventLootTables)
    VALUE(ZidorRoundels, _zidorRoundels)
    VALUE(SeenSlotUnlocks, _seenSlotUnlocks)
    VALUE(HasSeenTown, _hasSeenTown)
    VALUE(HasSeenLPStore, _hasSeenLPStore)
    VALUE(HasSeenPVPAvailable, _hasSeenPVPAvailable)
    VALUE(HasSeenBossBashAvailable, _hasSeenBossBashAvailable)
#undef VALUE
    DescribeRounds(type);
    DescribeQueries(type);
    type.Field("IsProcessingAdminInteraction", &MetaSimulation::IsProcessingAdminInteraction);
    type.Field("TotalLPIntervalsGranted", &MetaSimulation::TotalLPIntervalsGranted).Mark(SerializedField());
    type.Field("LastLPIntervalGranted", &MetaSimulation::LastLPIntervalGranted).Mark(SerializedField());
}

MetaSimulation::MetaSimulation(Ref<DirectEventDispatcher> eventDispatcher, Ref<IProtoResolver> protoResolver,
                               Ref<ISimTimePolicy> simTimePolicy, Host host)
    : TutorialSimulation(SimID(), std::move(eventDispatcher), std::move(protoResolver), std::move(simTimePolicy)),
      _host(std::move(host)), _mailSystem(New<Mail::Mailbox>(_host.PersistencyStore)) {
    if (!_host.TelemetryReceiver) return;
    _telemetryListener = std::make_unique<TelemetryEventListener>(*this);
    _telemetryListener->Listen();
}
MetaSimulation::~MetaSimulation() = default;

#define OBJECT(TYPE, FIELD, NAME)                                                                                      \
    void MetaSimulation::Set##NAME(const Ref<TYPE>& value) {                                                           \
        ReplaceInSim(FIELD, value);                                                                                    \
        FIELD = value;                                                                                                 \
    }
QZ_META_SIM_OBJECTS(OBJECT)
#undef OBJECT

void MetaSimulation::ReplaceInSim(const Ref<Object>& old, const Ref<Object>& value) {
    if (old == value) return;
    if (const auto instance = old.As<ISimInstance>()) RemoveFromSim(instance);
    if (const auto instance = value.As<ISimInstance>()) AddToSim(instance);
}

SharedKeyExternalIDs MetaSimulation::SharedExternalIDs() const {
    SharedKeyExternalIDs ids;
    if (_player) ids.QzID = _player->QzID();
    if (_guild && _guild->IsGroupIdSet()) ids.GuildID = _guild->Descriptor.GroupId;
    return ids;
}

std::string MetaSimulation::ExpectedDataHash() const {
    return ProtoDataStore_Multi::Combine(StaticDataHash, DynamicDataHash);
}

int32_t MetaSimulation::AmountOf(int32_t resourceID) const { return _resourceInventory->At(resourceID)->Current(); }

// Client and server compare this hash before and after each command, so its computation must never change.
int32_t MetaSimulation::Hash(int32_t simulationHash) const {
    Hashing::FNVHasher hasher;
    hasher.Combine(AmountOf(Resources::Chips)).Combine(AmountOf(Resources::Diamonds)).Combine(simulationHash);
    return hasher.Hash();
}

int32_t MetaSimulation::GetStateHash() const { return Hash(Simulation::GetStateHash()); }

int32_t MetaSimulation::GetStateHashDebug(std::string_view commandName, bool isClientSim, bool isStateBeforeHash,
                                          std::string& trace) const {
    trace +=
        Format("STATE_HASH_DEBUG: state: {0}, isClientSim: {1}\n", isStateBeforeHash ? "Before" : "After", isClientSim);
    const int32_t hash = Hash(Simulation::GetStateHashDebug(commandName, isClientSim, isStateBeforeHash, trace));
    trace += Format("QzID: {0}\nStateHash: {1}\nCommand: {2}\nChips: {3}\nDiamonds: {4}\n", SharedExternalIDs().QzID,
                    hash, commandName, AmountOf(Resources::Chips), AmountOf(Resources::Diamonds));
    QzLogger::LogNormal(cLogChannel, "{0}", trace);
    if (isClientSim)
        BrackwenTelemetry::Emit(
            TelemetryReceiver(), TelemetryType::DebugLog,
            {{"message", "MetaSimulation - " + trace}, {"qzid", std::to_string(SharedExternalIDs().QzID)}});
    return hash;
}

} // namespace Brackwen::Sim::Meta
