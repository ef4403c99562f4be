#pragma once
// Bonus rounds of live events whose levels are sticker collections. A player who completes a collection gets back a
// share of the chips that were bet while working on it.
//
//     "bonus_round": {"garden": {"add_percent_bet_chip": 0.05, "loot": {…}}}
//
//     BonusRounds::ProgressOf(*event->CurrentStickerCollection(), *sim)                // from 0 to 100
#include "core/numbers/FixedPointNumber.h"
#include "game/liveevents/ScheduledEvent.h"

namespace Brackwen::Sim::Meta::BonusRounds {

struct Milestone {
    int32_t Index = 0;             // the index of the event's level
    int32_t RecompletionIndex = 0; // how often the levels have started over
};
// Returns the level that a new bet counts toward: the first level that the player can't complete with the stickers left
// over from previous levels.
Milestone CalculateMilestone(const ScheduledEvent& event);

FixedPointNumber ProgressOf(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim);

// Returns the chips that the player receives for a collection in addition to its loot.
int32_t SavedChipsFor(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta::BonusRounds
