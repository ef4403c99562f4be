#include "session/rounds/LocalRoom.h"

#include "core/random/LCGRandom.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Client {

void RunOfflineZidorRoom(Vintrel::Sim::ZidorSim::ZidorRoomSim& room, int64_t randomSeed) {
    static constexpr TimeSpan cStartDelay = TimeSpan::FromSeconds(10), cMinTimeLeft = TimeSpan::FromSeconds(2.5);
    room.InitiateCommands = true;
    room.SetExpectedPlayerCount(1);
    room.SetRoundStartDelay(cStartDelay);

    LCGRandom random(randomSeed);
    const auto draw = [&](TimeSpan longest) {
        return TimeSpan{(random.FixedPointNumber() * FixedPointNumber(longest.ticks)).ToLong()};
    };
    const TimeSpan alreadyPassed = draw(cStartDelay - cMinTimeLeft);
    std::vector<TimeSpan> joins(static_cast<size_t>(std::max(room.Proto()->MaxPlayers - 1, 0)));
    for (TimeSpan& join : joins) join = draw(cStartDelay) - alreadyPassed;
    std::ranges::sort(joins);
    const SimTime now = room.CommandTime();
    for (const TimeSpan join : joins) room.CreateBot(now + room.GetFrameTimeSpan(join));
}

} // namespace Brackwen::Client
