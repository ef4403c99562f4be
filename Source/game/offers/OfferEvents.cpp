#include "game/offers/OfferEvents.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"
#include "game/clubs/ClubsQuest.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/leagues/LeagueEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/loot/RewardsReport.h"
#include "game/mail/MailEvents.h"
#include "game/offers/TacticalOffer.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/PlayerEvents.h"
#include "game/player/PortraitItems.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupInventory.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ProtoCosts.h"
#include "game/stats/StatTracker.h"
#include "game/store/IAPCommands.h"
#include "game/store/Shop.h"
#include "game/store/ShopCommands.h"
#include "game/store/StoreItemPurchasedEvent.h"
#include "game/time/CalendarEvents.h"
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
    using IAP::PurchaseFlowFinishSuccessful;
#define EVENT_AS(NAME, TYPE)                                                                                           \
    { NAME, EventKind<OfferTriggerContext>::Of<TYPE>() }
#define EVENT(TYPE) EVENT_AS(#TYPE, TYPE),
    static const OfferEvent sEvents[] = {
        QZ_EACH(EVENT, PlayerLevelUpEvent, PlayerNamedEvent, PlayerPortraitChangedEvent, PlayerTitleChangedEvent,
                PlayerTitleOptionGrantedEvent, PortraitItemGrantedEvent, StatReportedEvent, FTUEDisabledEvent)
            QZ_EACH(EVENT, NewDayEvent, NewWeekEvent, NewBiWeekEvent, NewMonthEvent, ScheduledEventStartedEvent,
                    ScheduledEventEndedEvent, ZidorPassActivateEvent, ZidorPassDeactivateEvent)
                QZ_EACH(EVENT, ResourceGrantedEvent, PowerupGrantedEvent, PrizeBoxGrantedEvent, LootGrantedEvent,
                        PayCostEvent, GlobalPowerupActivatedEvent, GlobalPowerupDeactivatedEvent, MailReadEvent,
                        MailAttachmentsClaimedEvent, PassPointsEarnedEvent, ClaimZidorPassMileStoneRewardEvent,
                        ClaimBonusBankRewardEvent, StickerCollectionCompletedEvent)
                    QZ_EACH(EVENT, StoreItemPurchasedEvent, PurchaseShopItemCompletedEvent,
                            PurchaseFlowFinishSuccessful, TacticalOfferActivatedEvent, TacticalOfferDeactivatedEvent)
                        QZ_EACH(EVENT, AdventureActivatedEvent, AdventureUnlockedEvent, AdventureCompletedEvent,
                                AdventureExpiredEvent, AdventureRewardsClaimedEvent, AdventurePointUnlockedEvent,
                                AdventurePointCompletedEvent, AdventurePointStarsUpdatedEvent, QuestStartEvent,
                                QuestUpdateProgressEvent) QZ_EACH(EVENT, ParticipateZidorEvent, EndZidorGameEvent,
                                                                  RewardsReportGenerated, FourCardsNoDaubHintEvent,
                                                                  NotEnoughResourcesEvent,
                                                                  NotEnoughResourceForPreviousBetEvent, PlaySlotsQuest)
                            QZ_EACH(EVENT, GuildJoinedEvent, GuildLeaveEvent, GuildMemberPromotedEvent,
                                    GuildMemberDemotedEvent, LeagueEventEndedEvent, ClaimedGuildCollectableRequestEvent,
                                    ContributedGuildCollectableRequestEvent, ClubsQuest)
        // So they stand in the content.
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
