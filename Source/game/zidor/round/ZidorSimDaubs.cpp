// ZidorSim: daubs spaces, and calls completed bingos and jackpots.
#include "content/IProtoResolver.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/loot/Reward.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/ZidorSim.h"

namespace Vintrel::Sim::ZidorSim {

// The host's copy of this simulation must roll the same loot, so neither the order nor the number of rolls may change.
void ZidorSim::DaubSpace(int32_t cardIndex, int32_t spaceIndex, bool isUserDaub, const PowerupDaubSource& source,
                         std::optional<AnimData> animData) {
    const Ref<ZidorCardData> card = GetZidorCard(cardIndex);
    const Ref<SpaceData> space = card->GetSpace(spaceIndex);
    if (isUserDaub && card->CardState() == ZidorCardData::ECardState::Locked) return;
    const DaubLootContext daub{space->Value(), _roomSim->WasBallPowerball(space->Value())};

    card->DaubSpace(spaceIndex, isUserDaub, source);
    const bool isCharging = isUserDaub && _powerupManager->AddPowerupEnergy();
    Loot daubLoot;
    if (const auto& table = _roomSim->Proto()->DaubReward) daubLoot = RollLoot(*table, GetBetContext());
    AddNonZidorLoot(daubLoot, daub);
    Loot powerupLoot = RollPowerupLoot(*space);
    const ZidorCardData::SpaceList route = PlanRoute(space, animData);
    if (RoomType() == ProtoZidorRoom::ERoomType::Single) DaubSpaceForSingleCard(cardIndex, spaceIndex);

    const bool isBlackout = card->IsFilled();
    const Ref<ProtoPowerup> powerup = space->Powerup(), subSymbol = space->SubSymbolPowerup();
    Publish(WithRoom(DaubedSpaceEvent{.CardIndex = cardIndex,
                                      .Number = daub.ZidorNumber,
                                      .IsUserDaub = isUserDaub,
                                      .IsPowerball = daub.Powerball,
                                      .Powerup = powerup,
                                      .SubSymbolPowerup = subSymbol,
                                      .FromPowerup = source,
                                      .AddedPowerupEnergy = isCharging,
                                      .HasBlackout = isBlackout,
                                      .DaubLoot = std::move(daubLoot),
                                      .PowerupLoot = std::move(powerupLoot),
                                      .AnimationData = animData}));
    ReportStat("card_daubed");
    if (isBlackout) ReportStat("blackout");

    if (powerup) _powerupManager->PowerupWasDaubed({powerup, space, daub, route, animData});
    if (subSymbol) _powerupManager->PowerupWasDaubed({subSymbol, space, daub});
    if (isUserDaub) ++_endOfGameMessage->NumberOfDaubs;
    if (daub.Powerball) CheckQuadPowerball(daub.ZidorNumber);
}

// Rolls the loot that the client shows for the powerups on a space. If there are two powerups, rolls the loot of both,
// but returns only the second one's.
ZidorSim::Loot ZidorSim::RollPowerupLoot(const SpaceData& space) {
    Loot loot;
    for (const Ref<ProtoPowerup>& powerup : {space.Powerup(), space.SubSymbolPowerup()}) {
        if (!powerup) continue;
        if (const auto table = _roomSim->Proto()->GetLootTableForPowerup(powerup))
            loot = RollLoot(*table, GetPowerupContext());
    }
    return loot;
}

// Chooses and reserves the spaces that a moving powerup daubs after its own space.
ZidorCardData::SpaceList ZidorSim::PlanRoute(const Ref<SpaceData>& from, std::optional<AnimData>& animData) const {
    const Ref<ProtoPowerup> powerup = from->Powerup();
    if (!powerup) return {};
    const PowerupKind::Movement movement = PowerupManager::KindOf(powerup->Behavior).movement;
    if (movement == PowerupKind::Movement::None) return {};
    const bool isPath = movement == PowerupKind::Movement::Path;

    const Ref<ZidorCardData> card = from->Card();
    ZidorCardData::SpaceList route = isPath ? card->GetListRandomUndaubedAdjacentSpaceConsecutive(from, powerup->Amount)
                                            : card->GetRandomUndaubedAdjacentSpace(*from, powerup->Amount);
    for (const Ref<SpaceData>& space : route) space->ReserveSpace();

    // If another powerup's path led to this space, the client shows this powerup's path after the other one's.
    const bool isFirst = !animData;
    if (isFirst) animData = AnimData{.PowerupData = powerup};
    if (isPath) {
        if (isFirst || !route.empty()) animData->TimeToEnd = powerup->AnimTime * static_cast<float>(route.size());
        if (!route.empty())
            (isFirst ? animData->Direction : animData->SecondTimeDirection) = GetDirectionVector(*from, *route[0]);
    } else if (!route.empty()) {
        animData->ListDirections.clear();
        for (const Ref<SpaceData>& space : route) animData->ListDirections.push_back(GetDirectionVector(*from, *space));
    }
    return route;
}

// Grants the bonus for a powerball that is daubed on all four cards.
void ZidorSim::CheckQuadPowerball(int32_t number) {
    const auto isDaubed = [&](const Ref<ZidorCardData>& card) {
        const Ref<SpaceData> space = card->GetSpaceByNumber(number);
        return space && space->IsDaubed();
    };
    if (_cards.size() == 4 && std::ranges::all_of(_cards, isDaubed))
        _endOfGameMessage->ReceivedQuadPowerballBonus = true;
}

// Items under the spaces.

void ZidorSim::DaubSpaceForSingleCard(int32_t cardIndex, int32_t spaceIndex) {
    const Ref<ZidorCardData>& card = GetZidorCard(cardIndex);
    SingleCardData& items = *card->RoomSingleCardData();
    const auto itemAt = [&](const SpaceData& space) { return items.ItemAt(space.Column(), space.Row()); };
    const int32_t item = itemAt(*card->GetSpace(spaceIndex));
    if (item < 1) return;
    const bool isItemRevealed = std::ranges::none_of(
        card->Spaces(), [&](const Ref<SpaceData>& space) { return itemAt(*space) == item && !space->IsDaubed(); });
    if (isItemRevealed && _isBonusRoundActive) {
        const auto& kind = items.ItemDistribution()->Items().at(static_cast<size_t>(item - 1));
        if (const auto table = _roomSim->Proto()->SingleRoomData->GetLootTableForItem(kind)) {
            AddSingleRoomItemLoot(RollLoot(*table, GetRoomItemContext()));
            Publish(WithRoom(UpdateSingleItemLoot{.CardIndex = cardIndex, .SingleImageIndex = item}));
        }
    }
    items.UpdateRevealImage(item, isItemRevealed);
}

Ref<ProtoRoomItem> ZidorSim::GetNewRevealedImageIndex(int32_t cardIndex, int32_t spaceIndex, int32_t& itemIndex) const {
    const Ref<ZidorCardData>& card = GetZidorCard(cardIndex);
    const Ref<SpaceData>& space = card->GetSpace(spaceIndex);
    const SingleCardData& items = *card->RoomSingleCardData();
    itemIndex = items.ItemAt(space->Column(), space->Row());
    if (itemIndex < 1 || !items.IsRevealedFullImage(space->Column(), space->Row())) return {};
    return items.ItemDistribution()->Items().at(static_cast<size_t>(itemIndex - 1)).Proto();
}

bool ZidorSim::AreItemsRevealed(const ZidorCardData& card) const {
    const SingleCardData& items = *card.RoomSingleCardData();
    const Dictionary<ProtoRef<ProtoRoomItem>, int32_t> revealed = items.RevealedSingleItemTypeDic();
    return revealed.Count() > 0 && std::ranges::all_of(items.ZidorConditions(), [&](const auto& condition) {
               const int32_t* count = revealed.Find(condition->Item);
               return count && *count >= condition->Quantity;
           });
}

// Calls.

void ZidorSim::CheckToZidorOnCard(int32_t cardIndex, bool isUserDaub) {
    if (!_roomSim->Proto()->AutoZidor) return;
    const Ref<ZidorCardData> card = GetZidorCard(cardIndex);
    const bool hasItems = RoomType() == ProtoZidorRoom::ERoomType::Single;
    if (card->FindUncalledBingos() > 0) {
        ZidorCardData::Patterns complete; // a copy, because the room may answer immediately and change the card
        for (int32_t i = 0; i < card->UncalledZidorCount(); ++i) complete.push_back(card->GetUncalledZidor(i));
        for (const auto& pattern : complete)
            if (pattern->IsJackpotPattern) CallJackpot(cardIndex, pattern);
        for (const auto& pattern : complete)
            if (!pattern->IsJackpotPattern && !hasItems) CallZidor(cardIndex, pattern);
    }
    if (hasItems && card->CardState() == ZidorCardData::ECardState::Open && AreItemsRevealed(*card))
        CallZidorSingleRoom(cardIndex);
}

static void RequireCallable(const ZidorCardData& card, const ProtoRef<ProtoZidorPattern>& pattern) {
    if (!card.CanCallZidor(pattern))
        throw InvalidOperationException(
            Format("zidor pattern {0} not valid for card with daubs {1}", pattern->DaubPattern, card.DaubPattern()));
}

void ZidorSim::CallZidor(int32_t cardIndex, const ProtoRef<ProtoZidorPattern>& pattern) {
    RequireCallable(*GetZidorCard(cardIndex), pattern);
    QzLogger::LogNormal("CallZidor", "CallZidor QzID {0} CardIndex {1} ProtoZidorPattern {2} InitiateCommands {3}",
                        QzID(), cardIndex, pattern->ProtoPath(), _roomSim->InitiateCommands);
    const auto call = New<RoomCommands::CallZidor>();
    call->CardIndex = cardIndex;
    call->Zidor = pattern;
    SendRoomCommand(*call);
}

void ZidorSim::CallJackpot(int32_t cardIndex, const ProtoRef<ProtoZidorPattern>& pattern) {
    RequireCallable(*GetZidorCard(cardIndex), pattern);
    const auto call = New<RoomCommands::CallJackpot>();
    call->CardIndex = cardIndex;
    call->Zidor = pattern;
    SendRoomCommand(*call);
}

// Locks the card, and calls the bingo for revealing the required items.
void ZidorSim::CallZidorSingleRoom(int32_t cardIndex) {
    ZidorCardData& card = *GetZidorCard(cardIndex);
    if (card.CardState() == ZidorCardData::ECardState::Locked) return;
    card.SetState(ZidorCardData::ECardState::Locked);
    const auto call = New<RoomCommands::CallZidor>();
    call->CardIndex = cardIndex;
    SendRoomCommand(*call);
}

void ZidorSim::CallInstantZidor(int32_t cardIndex) {
    CallZidor(cardIndex, ProtoResolver()->GetByID<ProtoZidorPattern>(HardCodedProtoIDs::InstantZidorPattern));
}

void ZidorSim::AttemptEarlyRoundEnd() {
    if (_roomSim->RemainingBingos() > 0 || _roomSim->InitiateCommands)
        _roomSim->SetRemainingBingos(*New<RoomCommands::Leave>());
}

} // namespace Vintrel::Sim::ZidorSim
