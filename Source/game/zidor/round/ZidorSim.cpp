#include "game/zidor/round/ZidorSim.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/quests/StickerCollections.h"
#include "game/stats/StatTracker.h"
#include "game/zidor/cards/CardDealing.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/round/PowerupManager.h"
#include "serialization/SerializationUtil.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Vintrel::Sim::ZidorSim {

const DeferredSim::SimID ZidorSim::SimID("zidor_sim");

void ZidorSim::Describe(DescriptionOf<ZidorSim>& type) {
    using Self = ZidorSim;
    type.Base<FrameBasedSim>().Mark(Serialization::SerializedType().PostDeserialize(&Self::SubscribeToBroadcasts));
    QZ_EACH(QZ_SERIALIZED_FIELD, _externalIDs, _roomSim, _cards, _powerupManager, _autoDaubActive, _daubHintsActive,
            _eventBoostActive, _passPointBoostActive, _uxDaubXpMultiplier, _uxDaubChipMultiplier, _betLevel,
            _adventurePointProto, _adventurePointStars, _playedGames, _playerLevel, _isInValidGuild,
            _isClubZidorEnabled, _unlockedZidorPass, _isBonusRoundActive, _endOfGameMessage, _protoScriptedGame,
            _activeEventProtos)
    // Members for content expressions.
    QZ_EACH(QZ_PROPERTY, RoomSim, AdventurePointProto, AdventurePointStars, PlayerLevel, PlayedGames, ZidorCardCount,
            IsInValidGuild, IsClubZidorEnabled, IsScriptedGame, PowerupManager, DaubHintsActive, AutoDaubActive,
            EventBoostActive, PassPointBoostActive, BetLevel, RoomType, HasConnection, HasConnected, LocalClient,
            EventLootTables, ZidorRoundels, UxDaubXpMultiplier, UxDaubChipMultiplier)
    QZ_EACH(QZ_METHOD, GetZidorCard, IsEventActive, IsMaxBetGame, IsDaubValid, IsCheatDaubValid, IsBallAvailableToDaub,
            IsZidorValid, CanActivatePowerup, GetZidorCards, GetEventXpMultiplier, GetEventChipMultiplier,
            GetPlayerRankValue)
}

ZidorSim::ZidorSim(Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
                   const Ref<ElapsedTimeSimTimePolicy>& policy)
    : FrameBasedSim(SimID, std::move(dispatcher), std::move(resolver), policy) {}

ZidorSim::ZidorSim(Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
                   const Ref<ElapsedTimeSimTimePolicy>& policy, const ZidorSimDTO& dto, const Ref<ZidorRoomSim>& room,
                   const Ref<ProtoScriptedZidorGame>& scriptedGame)
    : ZidorSim(std::move(dispatcher), std::move(resolver), policy) {
    _externalIDs = dto.ExternalIDs;
    _roomSim = room;
    _protoScriptedGame = scriptedGame;
    _autoDaubActive = dto.AutoDaubActive || room->Proto()->AutoDaub;
    _daubHintsActive = dto.DaubHintsActive || (scriptedGame && scriptedGame->DaubHintsActive);
    _eventBoostActive = dto.EventBoostActive;
    _passPointBoostActive = dto.PassPointBoostActive;
    _betLevel = dto.BetLevel;
    _adventurePointProto = dto.AdventurePointProto;
    _adventurePointStars = dto.AdventurePointStars;
    _playedGames = dto.PlayedGames;
    _playerLevel = dto.PlayerLevel;
    _isInValidGuild = dto.IsInValidGuild;
    _isClubZidorEnabled = dto.IsClubZidorEnabled;
    _unlockedZidorPass = dto.UnlockedZidorPass;
    _isBonusRoundActive = dto.IsBonusRoundActive;
    _activeEventProtos = dto.ActiveEventProtos;

    EndOfGameMessage& message = *_endOfGameMessage;
    message.Ticket = dto.Ticket;
    message.Powerups = dto.Powerups;
    message.EventLootTables = dto.EventLootTables;
    message.ZidorRoundels = dto.ZidorRoundels;
    message.BetLevel = dto.BetLevel;
    message.QuadPowerballBonusAmount = dto.Proto->PowerballQuadBonus;
    message.CurrentEventCollection = dto.CurrentEventCollection;
    message.EventBoostActive = dto.EventBoostActive;
    message.PassPointBoostActive = dto.PassPointBoostActive;
    message.NumberOfCards = dto.NumCardsToPlay;
    message.BonusRoundEventCollection = dto.CurrentBonusRoundCollection;
    _uxDaubXpMultiplier = dto.BetLevel->XPPerDaub * GetEventXpMultiplier();

    SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(dto.SimSeed)));
    Process([&] {
        _powerupManager =
            New<class PowerupManager>(RefTo(this), dto.NumCardsToPlay, dto.Powerups, dto.BonusPowerupIndex);
        _cards = GenerateZidorCards(*Random(), *room->Proto(), dto.NumCardsToPlay, dto.BetLevel, scriptedGame);
        _powerupManager->PreplacePowerups(dto.PowerupMultipliers,
                                          scriptedGame ? scriptedGame->PreplacedPowerups : std::nullopt);
    });
    SubscribeToBroadcasts();
}
ZidorSim::~ZidorSim() = default;

// The round.

ProtoZidorRoom::ERoomType ZidorSim::RoomType() const {
    return _roomSim && _roomSim->Proto() ? _roomSim->RoomType() : ProtoZidorRoom::ERoomType::Classic;
}
Ref<ProtoAdventurePoint> ZidorSim::AdventurePointProto() const { return _adventurePointProto.Proto(); }
bool ZidorSim::IsMaxBetGame() const {
    const auto& levels = _roomSim->Proto()->BetLevels;
    return !levels.empty() && _betLevel == levels.back();
}

bool ZidorSim::IsEventActive(const Ref<ProtoScheduledEvent>& event) const {
    return std::ranges::any_of(_activeEventProtos, [&](const auto& each) { return each.Proto() == event; });
}

std::vector<Ref<EventPreplacedPowerups>> ZidorSim::GetEventPreplacedPowerups() const {
    const ProtoRef<ProtoZidorRoom> room = _roomSim->Proto();
    std::vector<Ref<EventPreplacedPowerups>> powerups;
    for (const ProtoRef<ProtoScheduledEvent>& event : _activeEventProtos) {
        if (!event) continue; // the room's host doesn't have events from content patches
        for (const Ref<EventPreplacedPowerups>& each : event->PreplacedPowerups)
            if (std::ranges::find(each->Rooms, room) != each->Rooms.end()) powerups.push_back(each);
    }
    return powerups;
}

static FixedPointNumber Multiply(const Array<ProtoRef<ProtoEventLootTable>>& tables,
                                 FixedPointNumber ProtoEventLootTable::*multiplier) {
    FixedPointNumber product = FixedPointNumber::One;
    for (const ProtoRef<ProtoEventLootTable>& table : tables)
        // Null if the table comes from a content patch, because the room's host doesn't have patches.
        if (table) product = product * (*table.Get()).*multiplier;
    return product;
}
FixedPointNumber ZidorSim::GetEventXpMultiplier() const {
    return Multiply(EventLootTables(), &ProtoEventLootTable::UxXpMultiplier);
}
FixedPointNumber ZidorSim::GetEventChipMultiplier() const {
    return Multiply(EventLootTables(), &ProtoEventLootTable::UxChipMultiplier);
}

void ZidorSim::ReportStat(std::string name, int32_t value) const {
    const auto source = RoomType() == ProtoZidorRoom::ERoomType::Single ? eStatSource::Single : eStatSource::Classic;
    PublishGlobal(SimEventDomains::ZidorSim(),
                  RequestStatReportedEvent{{std::move(name), value, eStatReport::Add, source}});
}

// Cards and checks.

const Ref<ZidorCardData>& ZidorSim::GetZidorCard(int32_t cardIndex) const {
    if (cardIndex < 0 || cardIndex >= ZidorCardCount()) throw ArgumentOutOfRangeException("cardIndex");
    return _cards[static_cast<size_t>(cardIndex)];
}

bool ZidorSim::IsOnCard(int32_t cardIndex, int32_t spaceIndex) const {
    return cardIndex >= 0 && cardIndex < ZidorCardCount() && GetZidorCard(cardIndex)->Proto()->IndexIsValid(spaceIndex);
}

static bool IsUndaubed(const SpaceData& space) { return !space.IsDaubed() && !space.FreeSpace(); }

bool ZidorSim::IsCheatDaubValid(int32_t cardIndex, int32_t spaceIndex) const {
    return IsOnCard(cardIndex, spaceIndex) && IsUndaubed(*GetZidorCard(cardIndex)->GetSpace(spaceIndex));
}

bool ZidorSim::IsDaubValid(int32_t cardIndex, int32_t spaceIndex, SimTime time) const {
    return IsCheatDaubValid(cardIndex, spaceIndex) &&
           _roomSim->WasBallCalled(time, GetZidorCard(cardIndex)->GetSpace(spaceIndex)->Value());
}

bool ZidorSim::IsBallAvailableToDaub(int32_t number, SimTime time) const {
    const auto canDaubNumber = [&](const Ref<ZidorCardData>& card) {
        const Ref<SpaceData> space = card->GetSpaceByNumber(number);
        return space && IsUndaubed(*space);
    };
    return std::ranges::any_of(_cards, canDaubNumber) && _roomSim->WasBallCalled(time, number);
}

bool ZidorSim::IsZidorValid(int32_t cardIndex, const Ref<ProtoZidorPattern>& pattern) const {
    return pattern && cardIndex >= 0 && cardIndex < ZidorCardCount() && GetZidorCard(cardIndex)->CanCallZidor(pattern);
}

bool ZidorSim::CanActivatePowerup() const { return _powerupManager->CanActivatePowerup(); }

// Winnings.

void ZidorSim::AddZidorLoot(int32_t place, Loot loot) {
    int32_t& highest = _endOfGameMessage->HighestZidorPlace;
    if (highest < 0 || place < highest) highest = place;
    if (!_endOfGameMessage->ZidorLeaderboardAwards.TryAdd(place, std::move(loot)))
        QzLogger::LogWarning("ZidorSim", "Skipping loot award for place {0} as it was already in the list.", place);
}

void ZidorSim::SetZidorAward(int32_t cardIndex, int32_t bingosBefore, const ProtoRef<ProtoZidorAward>& award) {
    _endOfGameMessage->ZidorBonusAwards[cardIndex] = {bingosBefore, award};
}

static void Append(ZidorSim::Loot& all, const ZidorSim::Loot& loot) { all.insert(all.end(), loot.begin(), loot.end()); }

static void ApplyPowerball(ZidorSim::Loot& loot, const DaubLootContext& daub, const ProtoZidorRoom& room,
                           std::string_view logMessage) {
    if (daub.Powerball) {
        QzLogger::LogVerbose("ZidorSim", "{0} with powerball modifier", logMessage);
        for (GeneratedLoot& each : loot)
            if (each.HasAmount()) each.Amount = each.Amount * room.PowerballBonus;
    }
    if (!loot.empty()) QzLogger::LogVerbose("ZidorSim", "{0}", logMessage);
}

void ZidorSim::AddNonZidorLoot(Loot& loot, const DaubLootContext& daub) {
    if (loot.empty()) return;
    ApplyPowerball(loot, daub, *_roomSim->Proto(), "Added loot");
    Append(_endOfGameMessage->BoardLoot, loot);
}

void ZidorSim::AddTreasureChestLoot(Loot loot, const DaubLootContext& daub) {
    ApplyPowerball(loot, daub, *_roomSim->Proto(), "Added treasure chest loot");
    _endOfGameMessage->LootContainers.push_back(std::move(loot));
}

void ZidorSim::AddMultiplier(const Ref<ProtoPowerup>& powerup) { _endOfGameMessage->LootModifiers.push_back(powerup); }
void ZidorSim::AddSingleRoomItemLoot(const Loot& loot) { Append(_endOfGameMessage->RoomItemLoot, loot); }

int32_t ZidorSim::GetChipWinningFromLoot(const Loot& loot) {
    int32_t chips = 0;
    for (const GeneratedLoot& each : loot)
        if (each.Type == LootType::Resource) chips += each.WholeAmount();
    return chips;
}

Ref<BetContext> ZidorSim::GetBetContext() { return New<BetContext>(Random(), _betLevel.Proto(), RefTo(this)); }
Ref<PowerupContext> ZidorSim::GetPowerupContext() {
    const auto context = New<PowerupContext>(Random(), _betLevel.Proto(), RefTo(this));
    context->UnlockedZidorPass = _unlockedZidorPass;
    return context;
}
Ref<RoomItemContext> ZidorSim::GetRoomItemContext() {
    return New<RoomItemContext>(Random(), _betLevel.Proto(), RefTo(this));
}

const Ref<EndOfGameMessage>& ZidorSim::GetEndOfGameMessageForOffline(IZidorGameState* gameState) {
    _endOfGameMessage->RoomData = _roomSim->GetEndOfGameData(gameState);
    return _endOfGameMessage;
}
std::string ZidorSim::GetEndOfGameMessage(Serialization::SerializationContext& context, IZidorGameState* gameState) {
    return Serialization::SerializationUtil::SerializeToBase64(GetEndOfGameMessageForOffline(gameState), context);
}

} // namespace Vintrel::Sim::ZidorSim
