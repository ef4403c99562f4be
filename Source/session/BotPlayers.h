#pragma once
// Creates bot profiles that look like those of real players.
//
//     BotPlayers bots(content, clock);
//     const Ref<SocialPlayerProfile> bot = bots.CreateProfile(-7);
//
// Each call creates a different bot, even for the same id, but bots with the same name always look the same.
#include "core/random/LCGRandom.h"
#include "game/clubs/BotProfiles.h"
#include "runtime/time/Clock.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Client {

class BotPlayers {
public:
    BotPlayers(const Ref<IProtoResolver>& content, const IClock& clock) // `clock` must outlive this object
        : _clock(clock), _profiles(content, clock.UtcNow().Ticks()), _random(New<LCGRandom>(clock.UtcNow().Ticks())) {}

    Ref<SocialPlayerProfile> CreateProfile(int64_t id) {
        return _profiles.CreateFakeProfile(id, _random, _clock.UtcNow());
    }

private:
    const IClock& _clock;
    BotProfileGenerator _profiles;
    LCGRandomAdapter _random;
};

} // namespace Brackwen::Client
