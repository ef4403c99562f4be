#include "session/commands/MetaGameAsyncCommandExecutor.h"

#include "core/logging/QzLogger.h"
#include "game/commands/BrackwenSimCommandProcessingDetails.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

#include <algorithm>

namespace Brackwen::Client {

static constexpr std::string_view cLogChannel = "MetaGameACE";

static FetchRequests RequestsIn(const Ref<ICommandProcessingDetails>& details) {
    const auto known = details.As<BrackwenSimCommandProcessingDetails>();
    return known ? known->FetchRequests() : FetchRequests();
}

static void ThrowIfRefused(const ServerFirstResponse& response) {
    if (!response.IsSoftFailure()) return;
    if (!response.SharedOpResult || !response.SharedOpResult->IsFailure())
        throw SoftServerFirstFailureException(response.FailureMessage);
    const SharedOperationResult::FailureCodes code = *response.SharedOpResult->FailureCode;
    if (code != SharedOperationResult::FailureCodes::NeedsSharedValueRefresh) // a newer server may use other codes
        throw SoftServerFirstFailureException(Format("Unknown result: {0}", static_cast<int32_t>(code)));
    throw SharedValuesNeedRefreshException();
}

// Looks up the simulation objects that the command refers to. Returns false if one of them no longer exists.
static bool TryResolveObjects(ISimCommandHandler& handler, ISimCommand& command) {
    const auto refuse = [&](const Exception& why) {
        QzLogger::LogDebug("Commands", "{0} came too late. {1}", ObjectOf(&command)->GetType().Name(), why.Message());
        return false;
    };
    try {
        if (const Ref<Simulation> sim = handler.Sim()) command.ResolveSimInstances(*sim);
        return true;
    } catch (const SimInstanceNotFoundException& why) {
        return refuse(why);
    } catch (const InvalidOperationException& why) {
        return refuse(why);
    }
}

Task<bool> MetaGameAsyncCommandExecutor::CheckAndExecuteAsync(Ref<ISimCommand> command,
                                                              Ref<IFailedPreconditionHandler> failed) {
    const auto handler = _services.Handlers->TryGetHandlerAs<ISimCommandHandler>(*command);
    if (!handler) co_return false;
    const Ref<ICommandProcessingDetails> details = handler->GetProcessingDetails(*command);
    const FetchRequests fetchRequests = RequestsIn(details);
    const DateTime now = _services.TimeProvider->CoordinatedNow();
    EventCapture capture(*_services.EventCapturer);

    // A command that needs documents from the server can only be checked there.
    if (fetchRequests.empty()) {
        if (const DateTime stable = _services.TimeUpdater->StableNow(); stable > now)
            QzLogger::LogDebug(cLogChannel, "Invalid update StableNow backward from {0} to {1}", stable.Ticks(),
                               now.Ticks());
        _services.TimeUpdater->UpdateTimeTo(now);
        if (!IsPossible(*handler, *command, *failed)) {
            capture.Submit();
            co_return false;
        }
    } else if (!TryResolveObjects(*handler, *command)) {
        co_return false;
    }
    const bool isServerFirst = details->Synchronization() == CommandSynchronization::RunBefore;
    bool isDone = true;
    if (isServerFirst) {
        const ServerFirstResponse response = co_await _services.Batch->UploadServerFirstAsync(
            New<TimeStampedSimCommand>(now, command, 0, 0), fetchRequests);
        if (response.IsSoftFailure()) capture.Submit();
        ThrowIfRefused(response);
        if (!fetchRequests.empty()) {
            QzLogger::LogDebug(cLogChannel, "Update time server first from {0} to {1}",
                               _services.TimeUpdater->StableNow().Ticks(), now.Ticks());
            _services.TimeUpdater->UpdateTimeTo(now);
        }
        isDone = ExecuteServerFirstLocally(response, *handler, *command, *failed);
    } else {
        ExecuteClientFirst(*handler, command, now);
    }
    capture.Submit();
    if (const auto& record = _services.Debug->LocalSimStateRecordGenerated) record(isServerFirst, now, command);
    co_return isDone;
}

// Looks up the command's objects first, because the preceding time update may have removed one of them.
bool MetaGameAsyncCommandExecutor::IsPossible(ISimCommandHandler& handler, ISimCommand& command,
                                              IFailedPreconditionHandler& failed) const {
    return TryResolveObjects(handler, command) && handler.CanExecuteCommand(command, failed);
}

// Commands that grant many rewards. The parts of their state hashes are logged, in case the server's hashes differ.
static constexpr std::string_view cCommandsWithHashLog[] = {"AwardLootCmd", "ClearPendingLootContainersCmd",
                                                            "GrantScheduledLPCmd"};

static int32_t ComputeStateHash(const ISimCommand& command, const Ref<Simulation>& sim, bool isBefore) {
    if (!sim) return 0;
    const std::string_view name = ObjectOf(&command)->GetType().Name();
    std::string parts;
    return std::ranges::find(cCommandsWithHashLog, name) == std::end(cCommandsWithHashLog)
               ? sim->GetStateHash()
               : sim->GetStateHashDebug(name, true, isBefore, parts);
}

void MetaGameAsyncCommandExecutor::ExecuteClientFirst(ISimCommandHandler& handler, const Ref<ISimCommand>& command,
                                                      DateTime now) {
    const Ref<Simulation> sim = handler.Sim();
    const int32_t before = ComputeStateHash(*command, sim, true);
    handler.Handle(*command);
    const int32_t after = ComputeStateHash(*command, sim, false);
    _services.Batch->AddToBatch(New<TimeStampedSimCommand>(now, command, before, after));
}

// Runs the command and those that the server applied with it. The processing details of the latter determine whether
// they run before or after the command. Returns false if the documents in the response make the command impossible. In
// that case, the server hasn't applied it either.
bool MetaGameAsyncCommandExecutor::ExecuteServerFirstLocally(const ServerFirstResponse& response,
                                                             ISimCommandHandler& handler, ISimCommand& command,
                                                             IFailedPreconditionHandler& failed) const {
    struct Step {
        Ref<ICommandHandler> handler;
        Ref<ISimCommand> command;
        CommandSynchronization when;
    };
    std::vector<Step> steps;
    for (const Ref<ISimCommand>& sync : response.SyncCommands) {
        const Ref<ICommandHandler> known = _services.Handlers->TryGetHandler(*sync);
        if (!known) throw InvalidOperationException(Format("Sync command handler not found for command '{0}'", sync));
        steps.push_back({known, sync, known->GetProcessingDetails(*sync)->Synchronization()});
    }
    const auto run = [&](CommandSynchronization when) {
        for (const Step& step : steps)
            if (step.when == when) step.handler->Handle(*step.command);
    };
    run(CommandSynchronization::RunBefore);
    const bool isPossible = IsPossible(handler, command, failed);
    if (isPossible) handler.Handle(command);
    run(CommandSynchronization::RunAfter);
    return isPossible;
}

} // namespace Brackwen::Client
