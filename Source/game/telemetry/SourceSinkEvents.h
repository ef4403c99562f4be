#pragma once
// Where resources come from, and go to, from now on: for the telemetry. A command counts by its name until it says
// more. What gives resources outside of commands says it with Push, and ends that.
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
    std::string TransactionId, SegmentName, EventCat03; // of purchases
};
// What was there before the last event with Push counts again.
struct PopSourceSinkFieldsEvent {};

} // namespace Brackwen::Sim
