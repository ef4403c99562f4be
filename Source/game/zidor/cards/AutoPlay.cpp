#include "game/zidor/cards/AutoPlay.h"

namespace Vintrel::Sim::ZidorSim {

void ZidorCardData::PopulateAutoPlay(std::vector<PlannedCall>& calls, IRandomNumberGenerator* random,
                                     const IBallCalls& room, FixedPointNumber callChance, TimeSpan minCallTime,
                                     TimeSpan maxCallTime) {
    if (callChance <= FixedPointNumber::Zero) return;
    const TimeSpan span = maxCallTime - minCallTime;
    // Bots that always call, or always after the same delay, need no random number for that decision.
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
            if (!decidesToCall()) continue; // the bot decides again after the next ball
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
