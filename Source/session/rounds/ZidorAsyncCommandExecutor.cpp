#include "session/rounds/ZidorAsyncCommandExecutor.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

Task<bool> ZidorAsyncCommandExecutor::CheckAndExecuteAsync(Ref<ISimCommand> command,
                                                           Ref<IFailedPreconditionHandler> failed) {
    const Ref<ZidorSim> round = _round->Sim();
    if (!round) co_return false; // the round may have ended since the command was queued
    EventCapture capture(*_eventCapturer);
    round->UpdateTo(round->CommandTime());
    const bool wasExecuted = Execute(command, *failed);
    capture.Submit();
    co_return wasExecuted;
}

bool ZidorAsyncCommandExecutor::Execute(const Ref<ISimCommand>& command, IFailedPreconditionHandler& failed) const {
    if (const auto news = command.As<RoomNews>()) {
        QzLogger::LogVerbose("Zidor", "Executing room command {0}",
                             news->Command ? news->Command->GetType().Name() : "after a reconnect");
        _service->HandleRoomNews(*news);
        return true;
    }
    const auto handler = _handlers->TryGetHandlerAs<ISimCommandHandler>(*command);
    if (!handler || !handler->CanExecuteCommand(*command, failed)) return false;
    handler->Handle(*command);
    _service->TrySendSimCommand(command.As<ZidorSimCommand>());
    return true;
}

} // namespace Brackwen::Client
