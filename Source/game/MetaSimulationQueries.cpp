// The part of MetaSimulation that answers small queries, for commands, screens and expressions in the content.
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/leagues/LeagueEvent.h"
#include "game/leagues/Leagues.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/Gacha.h"
#include "game/loyalty/Loyalty.h"
#include "game/messages/MOTDManager.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/StickerBook.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/stats/StatTracker.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/minigames/Minigames.h"

namespace Brackwen::Sim::Meta {

namespace IDs = HardCodedProtoIDs;

QZ_ENUMERATION(NavBarIds, Unknown, Clubs)

void MetaSimulation::DescribeQueries(DescriptionOf<MetaSimulation>& type) {
    using Self = MetaSimulation;
    type.Field("_navBarButtonUnlocked", &Self::_unlockedNavBarButtons).Mark(Serialization::SerializedField());
    type.Property("RollingOfferActivated", &Self::RollingOfferActivated);
    type.Method("IsRollingOfferActivated", &Self::RollingOfferActivated, {});
    type.Property("RollingOfferEventActivated", &Self::RollingOfferEventActivated);
    type.Method("IsRollingOfferEventActivated", &Self::RollingOfferEventActivated, {});
    type.Property("BonusRoundActivated", &Self::BonusRoundActivated);
    type.Property("ZidorPassActivated", &Self::ZidorPassActivated);
    type.Method("GetActiveTacticalOffer", &Self::GetActiveTacticalOffer, {"offerName"});
    type.Method("IsOfferActive", &Self::IsOfferActive, {"offerName"});
    type.Method("GetActiveTacticalOfferFromShopItem", &Self::GetActiveTacticalOfferFromShopItem, {"protoShopItemName"});
    type.Method("IsGoldenPassOffer", &Self::IsGoldenPassOffer, {"protoShopItemName"});
    type.Property("EligibleConsolationOfferAmount", &Self::EligibleConsolationOfferAmount);
    type.Property("StickerRequestCooldownEnd", &Self::StickerRequestCooldownEnd);
    type.Property("HasCloseAppReviewCloseAttempts", &Self::HasCloseAppReviewCloseAttempts);
    type.Property("CanAccessAppReview", &Self::CanAccessAppReview);
    type.Method("GetAVGPurchaseFormula", &Self::GetAVGPurchaseFormula, {});
    type.Method("HasUnlockedAnySlots", &Self::HasUnlockedAnySlots, {});
    type.Method("HasUnlockedAnyHighRollerRoom", &Self::HasUnlockedAnyHighRollerRoom, {});
    type.Method("CheckLastRoomSelectedBonusLoot", &Self::CheckLastRoomSelectedBonusLoot, {"item"});
    type.Method("IsNavBarButtonUnlocked", &Self::IsNavBarButtonUnlocked, {"key"});
    type.Method("ShouldShowClubUnlock", &Self::ShouldShowClubUnlock, {});
    type.Method("ShouldShowNotificationPrompt", &Self::ShouldShowNotificationPrompt, {});
    type.Method("HasTitle", &Self::HasTitle, {"title"});
    type.Method("GetGachaRollCount", &Self::GetGachaRollCount, {"protoGacha"});
    type.Method("GetStickerResourceLimit", &Self::GetStickerResourceLimit, {"protoSticker", "protoPoint"});
    type.Method("GetStickyDataOfStickerCollection", &Self::GetStickyDataOfStickerCollection, {"stickersId"});
    type.Method("IsAdventurePointVisible", &Self::IsAdventurePointVisible, {"protoPoint"});
    type.Method("GetHelpshiftMetaData", &Self::GetHelpshiftMetaData, {});
    // Additional names by which content refers to these objects.
    type.Property("MOTD", &Self::MOTDManager);
    type.Property("GlobalPowerupManager", &Self::GlobalPowerups);
    type.Property("ZidorPassMetaData", &Self::ZidorPass);
    type.Property("WyCorvathPersistence", &Self::Loyalty);
    type.Property("LeagueEvents", &Self::LeagueEvents);
}

Ref<ProtoMiscellaneous> MetaSimulation::Misc() const {
    return ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
}

bool MetaSimulation::RollingOfferActivated() const {
    return std::ranges::any_of(_tacticalOfferManager->TrackedOffers(), [](const auto& tracked) {
        const auto proto = tracked.second->Proto();
        return proto && proto->IsRollingOffer;
    });
}
bool MetaSimulation::RollingOfferEventActivated() const {
    return _eventScheduler->GetActiveRollingOfferScheduledEvent() != nullptr;
}
bool MetaSimulation::BonusRoundActivated() const { return _eventScheduler->GetActiveBonusRoundEvent() != nullptr; }
bool MetaSimulation::ZidorPassActivated() const { return _zidorPassMetaData->Activated(); }
Ref<TacticalOffer> MetaSimulation::GetActiveTacticalOffer(const std::string& offerName) const {
    return _tacticalOfferManager->GetActiveTacticalOffer(offerName);
}
bool MetaSimulation::IsOfferActive(const std::string& offerName) const {
    return GetActiveTacticalOffer(offerName) != nullptr;
}
Ref<TacticalOffer> MetaSimulation::GetActiveTacticalOfferFromShopItem(const std::string& protoShopItemName) const {
    return _tacticalOfferManager->GetActiveTacticalOfferFromShopItem(protoShopItemName);
}
bool MetaSimulation::IsGoldenPassOffer(const std::string& protoShopItemName) const {
    return _zidorPassMetaData->IsGoldenPassOffer(protoShopItemName);
}

int32_t MetaSimulation::EligibleConsolationOfferAmount() const {
    static constexpr int32_t cMaxADay = 5;
    const StatTracker::StatItem* today = Stats()->Stats().Find("daily_consolations");
    if (today && today->Value >= cMaxADay) return 0;
    const auto smallest = ProtoResolver()->GetByID<ProtoZidorBetLevel>(IDs::BrannockMinBetLevel);
    return std::max(smallest->BetAmount - _resourceInventory->Chips()->Current(), 0);
}

int32_t MetaSimulation::GetAVGPurchaseFormula() const {
    const auto misc = Misc();
    return misc ? misc->PurchaseFormulaAVGNumber : 10;
}

std::optional<StickyDataOfCollection> MetaSimulation::GetStickyDataOfStickerCollection(int32_t stickersId) const {
    const auto* data = _stickerBook ? _stickerBook->GetStickyDataOfCompletedCollection(stickersId) : nullptr;
    return data ? std::optional(*data) : std::nullopt;
}
bool MetaSimulation::IsAdventurePointVisible(const Ref<ProtoAdventurePoint>& protoPoint) const {
    return !protoPoint->Hidden;
}
const Dictionary<std::string, Ref<LeagueEvent>>& MetaSimulation::LeagueEvents() const { return _leagues->Events(); }

bool MetaSimulation::HasUnlockedAnySlots() const {
    if (SeenSlotUnlocks.Count() > 0) return true;
    const auto misc = Misc();
    return misc && std::ranges::any_of(misc->Minigames, [&](const ProtoRef<ProtoMinigame>& minigame) {
               return !minigame->FeatureUnlockRequirement ||
                      minigame->FeatureUnlockRequirement->CheckRequirements(New<MetaSimContext>(Sim()));
           });
}

// High roller rooms are rooms whose loot includes golden tickets.
bool MetaSimulation::HasUnlockedAnyHighRollerRoom() const {
    const auto isOpen = [](const ProtoZidorRoom& room, const Ref<Adventures::AdventurePoint>& point) {
        const auto context = New<Proto::UnlockableRoomContext>(point);
        return room.VisibilityRequirement->CheckRequirements(context) &&
               room.UnlockRequirement->CheckRequirements(context);
    };
    for (const Ref<Adventures::Adventure>& adventure : _adventureManager->GetAdventures())
        for (const Ref<Adventures::AdventurePoint>& point : adventure->GetPoints())
            for (const ProtoRef<ProtoZidorRoom>& room : point->Proto()->ProtoRooms)
                if (room && isOpen(*room.Get(), point) &&
                    std::ranges::any_of(room->PowerupLoot, [](const auto& powerup) {
                        return powerup.first.ProtoID() == IDs::Powerups::GoldTicket;
                    }))
                    return true;
    return false;
}

bool MetaSimulation::CheckLastRoomSelectedBonusLoot(const Ref<ProtoRoomItem>& item) const {
    using Room = ProtoZidorRoom;
    return item && LastSelectedRoom && LastSelectedRoom->RoomType == Room::ERoomType::Single &&
           LastSelectedRoom->SingleRoomData->RoomItemLoot.Contains(item);
}

bool MetaSimulation::ShouldShowClubUnlock() const {
    const auto misc = Misc();
    return !IsNavBarButtonUnlocked(NavBarIds::Clubs) && misc && misc->ClubUnlockReqs &&
           misc->ClubUnlockReqs->CheckRequirements(New<MetaSimContext>(Sim()));
}

bool MetaSimulation::ShouldShowNotificationPrompt() const {
    const auto misc = Misc();
    return misc && ProtoMiscellaneous::IsMet(misc->ShowNotificationPrompt, Sim());
}

bool MetaSimulation::HasTitle(const Ref<ProtoPlayerTitleOption>& title) const {
    return title && Titles.Contains(title);
}

int32_t MetaSimulation::GetGachaRollCount(const Ref<Proto::ProtoGacha>& gacha) const {
    const int32_t* count = GachaRollCounts.Find(gacha);
    return count ? *count : 0;
}

DateTime MetaSimulation::StickerRequestCooldownEnd() const {
    const auto misc = Misc();
    return LastStickerRequestTime + (misc ? misc->CollectableRequestExpiryTime : TimeSpan());
}

int32_t MetaSimulation::GetStickerResourceLimit(const Ref<ProtoSticker>& protoSticker,
                                                const Ref<ProtoAdventurePoint>& protoPoint) const {
    for (const Ref<Adventures::AdventurePoint>& point : _adventureManager->GetAdventurePoints(protoPoint))
        if (const auto collection = point->CurrentStickerCollection())
            if (const int32_t* count = collection->StickerSet.Find(protoSticker))
                return *count + protoSticker->GetResourceLimitAdd(point->Stars);
    return INT32_MAX;
}

Dictionary<std::string, std::string> MetaSimulation::GetHelpshiftMetaData() const {
    return {{"qzid", std::to_string(_player->QzID())}, {"vip_level", std::to_string(_corvathPersistence->VIPLevel())}};
}

bool MetaSimulation::HasCloseAppReviewCloseAttempts() const {
    const auto misc = Misc();
    return misc && _player->AppReview.CloseCount < misc->AppReviewTotalDismisses;
}
bool MetaSimulation::CanAccessAppReview() const { return Now() >= _player->AppReview.NextShowTime; }

} // namespace Brackwen::Sim::Meta
