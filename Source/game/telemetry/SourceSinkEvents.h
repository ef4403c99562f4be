#pragma once
// Sets where resources come from or go to, as the telemetry reports it until the end of the command. By default, this
// is the command's name. For a part of a command, or outside of commands, set Push, and publish a
// PopSourceSinkFieldsEvent afterwards.
//
//     sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "starting_loot", .Push = true});
//     GrantLoot(sim, loot);
//     sim.Publish(PopSourceSinkFieldsEvent());
#include "content/Names.h"

namespace Brackwen::Sim {

struct SetSourceSinkFieldsEvent {
    std::string Cat01, Cat02, Name;
    int32_t Instance = -1;
    bool Push = false;
    int32_t MilestoneIndex = -1;
    std::string TransactionId, SegmentName, EventCat03; // for purchases
};
// Restores what was set before the last event with Push. Nothing earlier is remembered, so don't nest them.
struct PopSourceSinkFieldsEvent {};

} // namespace Brackwen::Sim
