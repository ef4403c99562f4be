#pragma once
// The message with everything that a player has won in a round. The player's simulation fills it during the round. When
// the round is over, the message is sent to the meta game, which pays it out.
#include "game/loot/GeneratedLoot.h"
#include "game/zidor/room/RoomState.h"

namespace Brackwen::Sim::Proto {
class ProtoEventLootTable;
class ProtoPowerup;
class ProtoStickerCollection;
class ProtoZidorAward;
class ProtoZidorBetLevel;
class ProtoZidorRoundel;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

// The award for the bingos on one card. The meta game rolls its loot.
struct MultiZidorData {
    int32_t NumBingos = 0; // the card's bingos before the one that brought this award
    ProtoRef<ProtoZidorAward> LootProtoRef;

    static void Describe(DescriptionOf<MultiZidorData>& type);
};

class EndOfGameMessage final : public Object {
public:
    using Loot = std::vector<GeneratedLoot>;

    static void Describe(DescriptionOf<EndOfGameMessage>& type);

    // How the room ranks the player: by the chips won.
    int32_t GetPlayerRankValue(const Ref<ProtoZidorBetLevel>& betLevel) const;

    // Whether the player has a bingo, a jackpot, or chips from the room's items. Otherwise, the player's rank doesn't
    // count: the room ranks everybody, even before the first bingo, so a player who leaves early with the chips of a
    // few daubs may be first.
    bool HasWon() const;

    int64_t Ticket = 0;                     // identifies the round
    Array<ProtoRef<ProtoPowerup>> Powerups; // brought by the player
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    Dictionary<int32_t, Loot> ZidorLeaderboardAwards;     // by the place of the bingo in the room
    Dictionary<int32_t, MultiZidorData> ZidorBonusAwards; // by card
    Loot BoardLoot;                                       // for daubs; loot from powerballs is multiplied already
    std::vector<Loot> LootContainers;                     // what was in each chest
    Loot JackpotLoot;
    std::vector<ProtoRef<ProtoPowerup>> LootModifiers; // powerups that multiply the awards
    EndOfGameRoomData RoomData;
    Loot RoomItemLoot;
    bool ReceivedQuadPowerballBonus = false;
    FixedPointNumber QuadPowerballBonusAmount;
    int32_t HighestZidorPlace = -1; // the best, which is the lowest; -1 without a bingo
    bool Connected = false;         // the player has reached the room
    int32_t NumberOfDaubs = 0;      // by the player, not by powerups
    bool EventBoostActive = false, PassPointBoostActive = false;
    int32_t NumberOfCards = 0;
    ProtoRef<ProtoStickerCollection> CurrentEventCollection, BonusRoundEventCollection;
    Array<ProtoRef<ProtoEventLootTable>> EventLootTables;
    Array<ProtoRef<ProtoZidorRoundel>> ZidorRoundels;

    // Set by the meta game, and not stored. A message that can't be read is replaced by an empty one with `Discarded`.
    std::string MessageID;
    bool Discarded = false;
};

} // namespace Vintrel::Sim::ZidorSim
