#pragma once
// Plays the cards of bots in advance, because the balls of a round are known before it begins. The result is the list
// of calls that the bots will make.
//
//     std::vector<PlannedCall> calls;
//     for (const Ref<ZidorCardData>& card : cards) card->PopulateAutoPlay(calls, random, room, chance, min, max);
#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/time/SimTime.h"

#include <span>

namespace Vintrel::Sim::ZidorSim {

// The balls of a room, and the times at which they are called.
class IBallCalls {
public:
    virtual ~IBallCalls() = default;
    virtual std::span<const int32_t> Balls() const = 0;
    virtual SimTime GetBallCallTime(int32_t index) const = 0;
    virtual SimTimeSpan GetFrameTimeSpan(TimeSpan span) const = 0;
    virtual ProtoZidorRoom::ERoomType RoomType() const = 0;
};

struct PlannedCall {
    SimTime Time;
    ProtoRef<ProtoZidorPattern> Pattern;
    int32_t CardIndex = 0;
};

} // namespace Vintrel::Sim::ZidorSim
