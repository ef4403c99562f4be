#pragma once
// The commands with which the debug menu changes time. DEBUG_SynchronizeTimeScaleCmd asks the server for a
// SyncTimeScaleCmd, so that both run at the same speed. DEBUG_FastForwardCmd moves no clock, but publishes an event for
// objects that can skip ahead.
#include "core/numbers/FixedPointNumber.h"
#include "game/commands/SimCommand.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Meta::Commands {

class DEBUG_SynchronizeTimeScaleCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_SynchronizeTimeScaleCmd>& type);
    void Apply(MetaSimulation&) const override {} // the SyncTimeScaleCmd does it
    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const Ref<Simulation>& sim) const override;

    FixedPointNumber Scale; // zero: unchanged
    TimeSpan DebugOffset;   // zero: unchanged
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
