#pragma once
// Ranks the players in the room by what the round was worth to them. The simulation of each player reports this. For
// bots, it is computed from their bingos and their settings.
#include "game/zidor/room/RoomState.h"

#include <array>

namespace Vintrel::Sim::ZidorSim {

class BotContext;
class ZidorRoomSim;

struct PlayerRankValue {
    int64_t QzID = 0;
    int32_t Value = 0;
    int32_t Order = 0; // the place of the player's first bingo among those of the round

    // The best comes first: the higher value, or else the earlier bingo.
    bool operator<(const PlayerRankValue& other) const {
        return Value != other.Value ? Value > other.Value : Order < other.Order;
    }
};

struct PlayerState {
    static constexpr int32_t cNoZidor = INT32_MAX;

    Ref<BotContext> Context; // for bots
    int32_t Value = 0;
    std::array<int32_t, 4> BingosOnCard{}; // for bots
    int32_t LastZidorCalled = 0;           // the rank of the latest bingo; 0: none
    int32_t FirstZidorCalled = cNoZidor;

    bool IsAllCardCalled(int32_t cardCount) const; // in a single-item room, where each card has one bingo
    void UpdateForZidor(const ZidorRoomSim& room, int32_t cardIndex, int32_t rank);
    PlayerRankValue GetRankValue(int64_t qzid, const ZidorRoomSim& room) const;
};

} // namespace Vintrel::Sim::ZidorSim
