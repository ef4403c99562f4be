#pragma once
// Creates profiles for bots, which look like those of other players.
//
//     BotPlayers bots(content, clock);
//     const Ref<SocialPlayerProfile> bot = bots.Meet(-7);
//
// The same id yields another bot each time, but bots with the same name always look the same.
#include "core/random/LCGRandom.h"
#include "game/clubs/BotProfiles.h"
#include "runtime/time/Clock.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Client {

class BotPlayers {
public:
    BotPlayers(const Ref<IProtoResolver>& content, const IClock& clock) // the clock must outlive this
        : _clock(clock), _profiles(content, clock.UtcNow().Ticks()), _random(New<LCGRandom>(clock.UtcNow().Ticks())) {}

    Ref<SocialPlayerProfile> Meet(int64_t id) { return _profiles.CreateFakeProfile(id, _random, _clock.UtcNow()); }

private:
    const IClock& _clock;
    BotProfileGenerator _profiles;
    LCGRandomAdapter _random;
};

} // namespace Brackwen::Client
