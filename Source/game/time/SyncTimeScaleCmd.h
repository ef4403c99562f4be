#pragma once
// Sets the speed and the offset of the meta game's time at the same moment on client and server. A value of zero leaves
// the current setting unchanged.
#include "content/Names.h"
#include "core/numbers/FixedPointNumber.h"
#include "runtime/time/DateTime.h"
#include "simulation/commands/TypedSimCommandHandler.h"

namespace Qz::DeferredSim {
class IPersistencyStore;
}

namespace Brackwen::Sim {

class SyncTimeScaleCmd final : public Object, public ISimCommand {
public:
    SyncTimeScaleCmd() = default;
    SyncTimeScaleCmd(DateTime coordinatedStartTime, TimeSpan debugOffset, FixedPointNumber scale)
        : CoordinatedStartTime(coordinatedStartTime), DebugOffset(debugOffset), Scale(scale) {}
    static void Describe(DescriptionOf<SyncTimeScaleCmd>& type);

    DateTime CoordinatedStartTime; // when the new speed takes effect
    TimeSpan DebugOffset;
    FixedPointNumber Scale;
};

class SyncTimeScaleCommandHandler final : public TypedSimCommandHandler<SyncTimeScaleCmd> {
public:
    explicit SyncTimeScaleCommandHandler(Ref<IPersistencyStore> store) : _store(std::move(store)) {}
    Ref<Simulation> Sim() const override { return {}; }

protected:
    Ref<ICommandProcessingDetails> GetProcessingDetails(const SyncTimeScaleCmd&) override {
        return New<SimpleCommandProcessingDetails>(CommandSynchronization::RunAfter);
    }
    bool CanExecuteCommand(const SyncTimeScaleCmd&, IFailedPreconditionHandler&) override { return true; }
    void Handle(SyncTimeScaleCmd& command) override;

private:
    Ref<IPersistencyStore> _store;
};

} // namespace Brackwen::Sim
