#pragma once
// Executes the player's and the room's commands in a round of bingo. The player's commands are also sent to the room.
//
//     New<CommandQueueWorkload>(queue, New<ZidorAsyncCommandExecutor>(round, handlers, capturer, service))
#include "screens/frame/ManuallyPumpedCommandQueue.h"
#include "session/commands/EventCapture.h"
#include "session/rounds/ZidorGameService.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/commands/CommandHandlerRegistry.h"

namespace Brackwen::Client {

class ZidorAsyncCommandExecutor final : public Object, public DeferredClient::IAsyncCommandExecutor {
public:
    ZidorAsyncCommandExecutor(Ref<ISimulationProvider<ZidorSim>> round, Ref<CommandHandlerRegistry> handlers,
                              Ref<DeferredClient::EventCapturer> eventCapturer, Ref<ZidorGameService> service)
        : _round(std::move(round)), _handlers(std::move(handlers)), _eventCapturer(std::move(eventCapturer)),
          _service(std::move(service)) {}

    Task<bool> CheckAndExecuteAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override;

private:
    bool Execute(const Ref<ISimCommand>& command, IFailedPreconditionHandler& failed) const;

    const Ref<ISimulationProvider<ZidorSim>> _round;
    const Ref<CommandHandlerRegistry> _handlers;
    const Ref<DeferredClient::EventCapturer> _eventCapturer;
    const Ref<ZidorGameService> _service;
};

} // namespace Brackwen::Client
