#include "game/offers/OfferEvents.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/ClubsQuest.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/LeagueEvent.h"
#include "game/liveevents/BonusRoundReport.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/liveevents/ScheduledEventEffects.h"
#include "game/loot/LootContainerManager.h"
#include "game/loot/LootContainers.h"
#include "game/loot/LootEvents.h"
#include "game/loot/RewardsReport.h"
#include "game/loot/providers/LootHandler.h"
#include "game/loot/providers/LootProvider.h"
#include "game/loyalty/Loyalty.h"
#include "game/mail/MailEvents.h"
#include "game/messages/ServerMessages.h"
#include "game/offers/TacticalOffer.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PortraitItems.h"
#include "game/player/SocialMediaData.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupBundles.h"
#include "game/powerups/PowerupInventory.h"
#include "game/quests/GenericQuestUpdate.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/StickerBook.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ProtoCosts.h"
#include "game/resources/UniqueInventory.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/shared/BackendRequests.h"
#include "game/shared/SharedOperations.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPCommands.h"
#include "game/store/Shop.h"
#include "game/store/ShopCommands.h"
#include "game/store/ShopStockProvider.h"
#include "game/store/StoreItemPurchasedEvent.h"
#include "game/telemetry/DebugEvent.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/time/CalendarEvents.h"
#include "game/time/DebugTimeCommands.h"
#include "game/tutorial/TutorialEvents.h"
#include "game/zidor/meta/GameChoices.h"
#include "game/zidor/meta/StartGame.h"
#include "game/zidor/minigames/SlotsCommands.h"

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

std::span<const OfferEvent> OfferEvent::All() {
    using namespace Adventures;
    using namespace Quests;
    using namespace Meta::Commands;
    using namespace IAP;
    using Vintrel::Sim::RequestMatchmakingEvent;
#define EVENT_AS(NAME, TYPE)                                                                                           \
    { NAME, EventKind<OfferTriggerContext>::Of<TYPE>() }
#define EVENT(TYPE) EVENT_AS(#TYPE, TYPE)
    static const OfferEvent sEvents[] = {
        // The player.
        EVENT(PlayerLevelUpEvent),
        EVENT(PlayerLevelUpEventGroup),
        EVENT(PlayerNamedEvent),
        EVENT(PlayerPortraitChangedEvent),
        EVENT(PlayerTitleChangedEvent),
        EVENT(PlayerTitleOptionGrantedEvent),
        EVENT(PortraitItemGrantedEvent),
        EVENT(StatReportedEvent),
        EVENT(FTUEDisabledEvent),
        EVENT(NavBarUnlockEvent),
        EVENT(CheckEnableDailyRewardsEvent),
        EVENT(SegmentationTreeEvaluatedEvent),
        EVENT(UpdateUserAttributeEvent),
        EVENT(CapturePlayerSocialMediaDataEvent),
        // The calendar.
        EVENT(NewDayEvent),
        EVENT(NewWeekEvent),
        EVENT(NewBiWeekEvent),
        EVENT(NewMonthEvent),
        EVENT(ScheduledEventStartedEvent),
        EVENT(ScheduledEventEndedEvent),
        EVENT(ZidorPassActivateEvent),
        EVENT(ZidorPassDeactivateEvent),
        EVENT(ScheduledEventActivatedEvent),
        EVENT(ScheduledEventDeactivatedEvent),
        // Rewards and payments.
        EVENT(ResourceGrantedEvent),
        EVENT(PowerupGrantedEvent),
        EVENT(PrizeBoxGrantedEvent),
        EVENT(LootGrantedEvent),
        EVENT(CelebrationGroupEvent),
        EVENT(PayCostEvent),
        EVENT(GlobalPowerupActivatedEvent),
        EVENT(GlobalPowerupDeactivatedEvent),
        EVENT(MailReadEvent),
        EVENT(MailAttachmentsClaimedEvent),
        EVENT(PassPointsEarnedEvent),
        EVENT(ClaimZidorPassMileStoneRewardEvent),
        EVENT(ClaimBonusBankRewardEvent),
        EVENT(StickerCollectionCompletedEvent),
        EVENT(LootGeneratedEvent),
        EVENT(LootContainerGrantedEvent),
        EVENT(LootContainerStartEvent),
        EVENT(LootContainerUpdateEvent),
        EVENT(LootContainerSlotCountChangedEvent),
        EVENT(ExcessLootGrantedEvent),
        EVENT(AutoClaimLootEvent),
        EVENT(LootProviderCollectedEvent),
        EVENT(UniqueInventorySoftLimitChangeEvent),
        EVENT(UniqueInventoryHardLimitChangeEvent),
        EVENT(SystemMailMessageReceivedEvent),
        EVENT(MailDeletedEvent),
        EVENT(RequestExternalDeleteAllMessages),
        EVENT(RequestDeleteMessages),
        EVENT(RequestExternalMessageBoxCreate),
        EVENT(RequestExternalMessageBoxDelete),
        EVENT(StickerCollectionPiggyBetSave),
        EVENT(UpdateCorvathPlayerLoyaltyEvent),
        EVENT(UpdateCorvathVIPPointsEvent),
        EVENT(FetchedCorvathPlayerStateEvent),
        EVENT(FetchedCorvathLoyaltyPointsEvent),
        // The store.
        EVENT(StoreItemPurchasedEvent),
        EVENT(PurchaseShopItemCompletedEvent),
        EVENT(PurchaseFlowFinishSuccessful),
        EVENT(ReserveIAPEvent),
        EVENT(UnReserveIAPEvent),
        EVENT(AcknowledgePurchaseEvent),
        EVENT(AdjustPurchaseEvent),
        EVENT(TacticalOfferActivatedEvent),
        EVENT(TacticalOfferDeactivatedEvent),
        EVENT(EconEQChangedEvent),
        EVENT(ShopStockRestocked),
        EVENT(TriggerOfferAlreadyClaimedEvent),
        // Adventures and quests.
        EVENT(AdventureActivatedEvent),
        EVENT(AdventureUnlockedEvent),
        EVENT(AdventureCompletedEvent),
        EVENT(AdventureExpiredEvent),
        EVENT(AdventureRewardsClaimedEvent),
        EVENT(AdventurePointUnlockedEvent),
        EVENT(AdventurePointCompletedEvent),
        EVENT(AdventurePointStarsUpdatedEvent),
        EVENT(QuestStartEvent),
        EVENT(QuestUpdateProgressEvent),
        EVENT(QuestUpdateEvent),
        EVENT(QuestSlotUpdateEvent),
        EVENT(RefreshQuestsEvent),
        EVENT(GenericQuestUpdate),
        EVENT(CollectionQuest),
        EVENT(CheckStickerBookCompleteEvent),
        EVENT(StarsIncreasedQuest),
        // Rounds and minigames.
        EVENT(ParticipateZidorEvent),
        EVENT(EndZidorGameEvent),
        EVENT(RewardsReportGenerated),
        EVENT(FourCardsNoDaubHintEvent),
        EVENT(NotEnoughResourcesEvent),
        EVENT(NotEnoughResourceForPreviousBetEvent),
        EVENT(PlaySlotsQuest),
        EVENT(PowerupDrawQuest),
        EVENT(RequestMatchmakingEvent),
        EVENT(BonusRoundGameEvent),
        // Clubs.
        EVENT(GuildJoinedEvent),
        EVENT(GuildLeaveEvent),
        EVENT(GuildMemberPromotedEvent),
        EVENT(GuildMemberDemotedEvent),
        EVENT(LeagueEventEndedEvent),
        EVENT(ClaimedGuildCollectableRequestEvent),
        EVENT(ContributedGuildCollectableRequestEvent),
        EVENT(ClubsQuest),
        EVENT(GuildInitializedEvent),
        EVENT(GuildInfoChangedEvent),
        EVENT(GuildDisbandedEvent),
        EVENT(GuildMemberRemovedEvent),
        EVENT(GuildLeagueChangedEvent),
        EVENT(LeagueEventRewardsGrantedEvent),
        EVENT(LeagueEventSeasonRewardsGrantedEvent),
        EVENT(SyncGuildMemberEvent),
        EVENT(PublishSocialPlayerEvent),
        EVENT(ModifyGroupIdRequest),
        EVENT(RequestScoreboardUpdate),
        EVENT(NewClubZidorBallAllocatedEvent),
        EVENT(ClubZidorNotifyBlackOutEvent),
        EVENT(ClubZidorResetGameEvent),
        EVENT(ClubZidorFetchedSharedDocumentEvent),
        EVENT(ClubZidorGenerateZidorCardEvent),
        EVENT(GuildNameReservedEvent),
        EVENT(GuildRefreshTTLEvent),
        EVENT(GuildCommandErrorEvent),
        // Commands, backend requests and telemetry.
        EVENT(SimCommandCompleteEvent),
        EVENT(RequestSharedValueOp),
        EVENT(SetSourceSinkFieldsEvent),
        EVENT(PopSourceSinkFieldsEvent),
        EVENT(ResetSourceSinkFieldEvent),
        EVENT(DebugEvent),
        EVENT(FastForwardEvent),
        // Alternative names used in existing content.
        EVENT_AS("StoreItemPurchaedEvent", StoreItemPurchasedEvent),
        EVENT_AS("FourCardNoDaubHint", FourCardsNoDaubHintEvent),
    };
#undef EVENT
#undef EVENT_AS
    return sEvents;
}

const OfferEvent* OfferEvent::Find(std::string_view name) {
    const auto found = std::ranges::find(All(), name, &OfferEvent::Name);
    return found == All().end() ? nullptr : &*found;
}

} // namespace Brackwen::Sim::Proto
