#pragma once
// What the debug menu does to time. DEBUG_SynchronizeTimeScaleCmd asks the server for a SyncTimeScaleCmd, so that both
// go on at the same speed; DEBUG_FastForwardCmd moves no clock, but tells those who can skip ahead.
#include "BrackwenSim/Names.h"
#include "QzDeferredSim/commands/ISimCommand.h"
#include "QzDeferredSim/time/SimTime.h"
#include "core/numbers/FixedPointNumber.h"

namespace Brackwen::Sim::Meta::Commands {

void RegisterDebugTimeCommands();

class DEBUG_SynchronizeTimeScaleCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<DEBUG_SynchronizeTimeScaleCmd>& type);

    FixedPointNumber Scale; // zero: as it is
    TimeSpan DebugOffset;   //
};

class DEBUG_FastForwardCmd final : public Object, public ISimCommand {
public:
    explicit DEBUG_FastForwardCmd(Qz::TimeSpan span = {}) : TimeSpan(span) {}
    static void Describe(DescriptionOf<DEBUG_FastForwardCmd>& type);

    Qz::TimeSpan TimeSpan;
};

struct FastForwardEvent {
    Qz::TimeSpan TimeSpan;
    SimTime Now;
    static void Describe(DescriptionOf<FastForwardEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
