#pragma once
// Tells the telemetry where resources come from, and go to, from now on. A command counts by its name until it
// publishes one of these. Code that gives resources outside of commands uses Push, and ends that with a
// PopSourceSinkFieldsEvent.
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
// Restores what was set before the last event with Push.
struct PopSourceSinkFieldsEvent {};

} // namespace Brackwen::Sim
