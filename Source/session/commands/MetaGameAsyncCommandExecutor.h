#pragma once
// Executes the commands of the meta game, one at a time. Most commands are applied immediately and sent to the server
// later. Commands that the server applies first (BrackwenSimCommandProcessingDetails.h) wait for its response.
//
//     auto workload = New<CommandQueueWorkload>(queue, New<MetaGameAsyncCommandExecutor>(services));
#include "screens/frame/ManuallyPumpedCommandQueue.h"
#include "session/BrackwenClientDebug.h"
#include "session/commands/EventCapture.h"
#include "session/commands/InstanceSafeMetaGameTimeUpdater.h"
#include "simulation/commands/CommandHandlerRegistry.h"

namespace Brackwen::Client {

class MetaGameAsyncCommandExecutor final : public Object, public DeferredClient::IAsyncCommandExecutor {
public:
    struct Services {
        Ref<InstanceSafeMetaGameTimeUpdater> TimeUpdater;
        Ref<ITimeProvider> TimeProvider;
        Ref<CommandHandlerRegistry> Handlers;
        Ref<CommandBatch> Batch;
        Ref<DeferredClient::EventCapturer> EventCapturer;
        Ref<BrackwenClientDebug> Debug;
    };
    explicit MetaGameAsyncCommandExecutor(Services services) : _services(std::move(services)) {}

    // Returns false if the command can't be executed now. Throws SoftServerFirstFailureException if the server refuses
    // it; any other failure ends the session.
    Task<bool> CheckAndExecuteAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override;

private:
    bool IsPossible(ISimCommandHandler& handler, ISimCommand& command, IFailedPreconditionHandler& failed) const;
    void ExecuteClientFirst(ISimCommandHandler& handler, const Ref<ISimCommand>& command, DateTime now);
    bool ExecuteServerFirstLocally(const ServerFirstResponse& response, ISimCommandHandler& handler,
                                   ISimCommand& command, IFailedPreconditionHandler& failed) const;

    const Services _services;
};

} // namespace Brackwen::Client
