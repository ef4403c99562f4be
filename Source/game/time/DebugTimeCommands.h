#pragma once
// The debug menu's commands for changing the time. DEBUG_SynchronizeTimeScaleCmd requests a SyncTimeScaleCmd from the
// server, so that client and server run at the same speed. DEBUG_FastForwardCmd doesn't change any clock, but publishes
// an event for objects that can skip ahead.
#include "core/numbers/FixedPointNumber.h"
#include "game/commands/SimCommand.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Meta::Commands {

class DEBUG_SynchronizeTimeScaleCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_SynchronizeTimeScaleCmd>& type);
    void Apply(MetaSimulation&) const override {} // SyncTimeScaleCmd changes the time
    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const Ref<Simulation>& sim) const override;

    FixedPointNumber Scale; // zero leaves it unchanged
    TimeSpan DebugOffset;   // zero leaves it unchanged
};

class DEBUG_FastForwardCmd final : public MetaCommand {
public:
    explicit DEBUG_FastForwardCmd(Qz::TimeSpan span = {}) : TimeSpan(span) {}
    static void Describe(DescriptionOf<DEBUG_FastForwardCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    Qz::TimeSpan TimeSpan;
};

struct FastForwardEvent {
    Qz::TimeSpan TimeSpan;
    SimTime Now;
    static void Describe(DescriptionOf<FastForwardEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
