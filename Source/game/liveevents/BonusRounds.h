#pragma once
// A live event whose levels are sticker collections may have a bonus round: a share of what the player bets while he
// works on a collection is his when he completes it.
//
//     "bonus_round": {"garden": {"add_percent_bet_chip": 0.05, "loot": {…}}}
//
//     BonusRounds::ProgressOf(*event->CurrentStickerCollection(), *sim)                // from 0 to 100
#include "core/numbers/FixedPointNumber.h"
#include "game/liveevents/ScheduledEvent.h"

namespace Brackwen::Sim::Meta::BonusRounds {

struct Milestone {
    int32_t Index = 0;             // of the event's level
    int32_t RecompletionIndex = 0; // how often the levels were begun anew
};
// The level that a bet counts for now: the first one for which the player's stickers don't suffice, once those of the
// levels before it are taken off.
Milestone CalculateMilestone(const ScheduledEvent& event);

FixedPointNumber ProgressOf(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim);

// The chips that the player gets for a collection beside its loot.
int32_t SavedChipsFor(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta::BonusRounds
