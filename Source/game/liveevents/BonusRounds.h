#pragma once
// A live event whose levels are sticker collections may have a bonus round: players who complete a collection get back
// a share of what they bet while working on it.
//
//     "bonus_round": {"garden": {"add_percent_bet_chip": 0.05, "loot": {…}}}
//
//     BonusRounds::ProgressOf(*event->CurrentStickerCollection(), *sim)                // from 0 to 100
#include "core/numbers/FixedPointNumber.h"
#include "game/liveevents/ScheduledEvent.h"

namespace Brackwen::Sim::Meta::BonusRounds {

struct Milestone {
    int32_t Index = 0;             // the event's level
    int32_t RecompletionIndex = 0; // how often the levels have started over
};
// Finds the level that a bet counts for: the first one that the player can't complete with the stickers left over from
// the levels before it.
Milestone CalculateMilestone(const ScheduledEvent& event);

FixedPointNumber ProgressOf(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim);

// The chips that the player gets for a collection in addition to its loot.
int32_t SavedChipsFor(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim);

} // namespace Brackwen::Sim::Meta::BonusRounds
