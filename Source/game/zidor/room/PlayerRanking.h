#pragma once
// Ranks the players in a room by their rank values: the chips that they have won. Each player's simulation reports the
// player's rank value. The rank values of bots are computed from their bingos and settings.
#include "game/zidor/room/RoomState.h"

#include <array>

namespace Vintrel::Sim::ZidorSim {

class BotContext;
class ZidorRoomSim;

struct PlayerRankValue {
    int64_t QzID = 0;
    int32_t Value = 0;
    int32_t Order = 0; // rank of the player's first bingo among the round's bingos

    // Sorts the best player first: by higher value, then by earlier bingo.
    bool operator<(const PlayerRankValue& other) const {
        return Value != other.Value ? Value > other.Value : Order < other.Order;
    }
};

struct PlayerState {
    static constexpr int32_t cNoZidor = INT32_MAX;

    Ref<BotContext> Context; // null for human players
    int32_t Value = 0;
    std::array<int32_t, 4> BingosOnCard{}; // only counted for bots
    int32_t LastZidorCalled = 0;           // rank of the latest bingo, or 0
    int32_t FirstZidorCalled = cNoZidor;

    bool IsAllCardCalled(int32_t cardCount) const; // for single-item rooms, where each card has one bingo
    void UpdateForZidor(const ZidorRoomSim& room, int32_t cardIndex, int32_t rank);
    PlayerRankValue GetRankValue(int64_t qzid, const ZidorRoomSim& room) const;
};

} // namespace Vintrel::Sim::ZidorSim
