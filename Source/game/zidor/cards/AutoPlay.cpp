#include "game/zidor/cards/AutoPlay.h"

namespace Vintrel::Sim::ZidorSim {

void ZidorCardData::PopulateAutoPlay(std::vector<PlannedCall>& calls, IRandomNumberGenerator* random,
                                     const IBallCalls& room, FixedPointNumber callChance, TimeSpan minCallTime,
                                     TimeSpan maxCallTime) {
    if (callChance <= FixedPointNumber::Zero) return;
    const TimeSpan span = maxCallTime - minCallTime;
    // A bot that always calls, or always at the same speed, needs no random number for it.
    const auto decidesToCall = [&] {
        return !random || callChance >= FixedPointNumber::One || random->GenerateCanonical() <= callChance;
    };
    const auto drawDelay = [&] {
        if (!random || span <= TimeSpan()) return TimeSpan();
        return TimeSpan{(random->GenerateCanonical() * FixedPointNumber(span.ticks)).ToLong()};
    };

    const std::span<const int32_t> balls = room.Balls();
    for (int32_t ball = 0; ball < static_cast<int32_t>(balls.size()); ++ball) {
        if (const Ref<SpaceData> space = GetSpaceByNumber(balls[static_cast<size_t>(ball)])) {
            DaubSpace(space->Index(), false);
            FindUncalledBingos();
        }
        for (size_t i = _uncalledBingos.size(); i-- > 0;) {
            if (!decidesToCall()) continue; // after the next ball it decides again
            const Pattern pattern = _uncalledBingos[i];
            const TimeSpan delay = drawDelay();
            const SimTime earliest = room.GetBallCallTime(ball) + room.GetFrameTimeSpan(minCallTime);
            calls.push_back({earliest + room.GetFrameTimeSpan(delay), pattern, _cardIndex});
            MarkZidorCalled(pattern);
            if (room.RoomType() == ProtoZidorRoom::ERoomType::Single && !pattern->IsJackpotPattern) return;
        }
    }
}

} // namespace Vintrel::Sim::ZidorSim
