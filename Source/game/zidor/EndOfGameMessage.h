#pragma once
// The message with everything that a player has won in a round. The round's simulation fills it. When the round is
// over, the message is sent to the meta game, and the meta game pays out the rewards.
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
    int32_t NumBingos = 0; // bingos on the card before the one that earned this award
    ProtoRef<ProtoZidorAward> LootProtoRef;

    static void Describe(DescriptionOf<MultiZidorData>& type);
};

class EndOfGameMessage final : public Object {
public:
    using Loot = std::vector<GeneratedLoot>;

    static void Describe(DescriptionOf<EndOfGameMessage>& type);

    // Returns the number of chips won. The room ranks players by this number.
    int32_t GetPlayerRankValue(const Ref<ProtoZidorBetLevel>& betLevel) const;

    // Whether the player has a bingo, a jackpot, or chips from the room's items. Otherwise, the player's rank is
    // ignored. The room ranks all players, even before the first bingo, so a player who leaves early with chips from a
    // few daubs may be first.
    bool HasWon() const;

    int64_t Ticket = 0;                     // identifies the round
    Array<ProtoRef<ProtoPowerup>> Powerups; // powerups that the player brought
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    Dictionary<int32_t, Loot> ZidorLeaderboardAwards;     // keyed by the place of the bingo in the room
    Dictionary<int32_t, MultiZidorData> ZidorBonusAwards; // keyed by card index
    Loot BoardLoot;                                       // for daubs; loot from powerballs is already multiplied
    std::vector<Loot> LootContainers;                     // contents of each chest
    Loot JackpotLoot;
    std::vector<ProtoRef<ProtoPowerup>> LootModifiers; // powerups that multiply the awards
    EndOfGameRoomData RoomData;
    Loot RoomItemLoot;
    bool ReceivedQuadPowerballBonus = false;
    FixedPointNumber QuadPowerballBonusAmount;
    int32_t HighestZidorPlace = -1; // the best (lowest) place, or -1 without a bingo
    bool Connected = false;         // whether the player has reached the room
    int32_t NumberOfDaubs = 0;      // daubs by the player, not by powerups
    bool EventBoostActive = false, PassPointBoostActive = false;
    int32_t NumberOfCards = 0;
    ProtoRef<ProtoStickerCollection> CurrentEventCollection, BonusRoundEventCollection;
    Array<ProtoRef<ProtoEventLootTable>> EventLootTables;
    Array<ProtoRef<ProtoZidorRoundel>> ZidorRoundels;

    // Set by the meta game, and not serialized. A message that can't be read is replaced by an empty message that is
    // marked as `Discarded`.
    std::string MessageID;
    bool Discarded = false;
};

} // namespace Vintrel::Sim::ZidorSim
