#pragma once
// What the debug menu does to time. DEBUG_SynchronizeTimeScaleCmd asks the server for a SyncTimeScaleCmd, so that both
// go on at the same speed; DEBUG_FastForwardCmd moves no clock, but tells those who can skip ahead.
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"

namespace Brackwen::Sim {

class DEBUG_SynchronizeTimeScaleCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<DEBUG_SynchronizeTimeScaleCmd>& type);

    FixedPointNumber Scale; // zero: as it is
    TimeSpan DebugOffset;   //
};

class DEBUG_SynchronizeTimeScaleCommandHandler final
    : public SimCommandHandlerBackedByProto<MetaSimulation, DEBUG_SynchronizeTimeScaleCmd> {
public:
    DEBUG_SynchronizeTimeScaleCommandHandler(const SimCommandServices& services, Ref<Proto::ProtoSimCommand> proto)
        : SimCommandHandlerBackedByProto(services, std::move(proto)), _store(services.PersistencyStore) {}
    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) override;

protected:
    void ApplySimConsequences(Context&) override {}

private:
    Ref<IPersistencyStore> _store;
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

class DEBUG_FastForwardSimCommandHandler final
    : public SimCommandHandlerBackedByProto<MetaSimulation, DEBUG_FastForwardCmd> {
public:
    using SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto;

protected:
    void ApplySimConsequences(Context& context) override;
};

} // namespace Brackwen::Sim
