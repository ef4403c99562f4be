#pragma once
// Sets the source or sink that the telemetry reports for resources until the end of the current command. By default, it
// reports the command's name. To set the source for a part of a command, or outside of commands, set Push, and publish
// a PopSourceSinkFieldsEvent afterwards.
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
// Restores the fields that were set before the last event with Push. Only one level is remembered, so these events
// can't be nested.
struct PopSourceSinkFieldsEvent {};

} // namespace Brackwen::Sim
