#include "server/CommandReplay.h"

#include "content/patches/InvalidDCCVersionException.h"
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "core/logging/Redaction.h"
#include "game/DCCSyncCmd.h"
#include "game/commands/SimCommand.h"
#include "serialization/SerializationUtil.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

namespace Brackwen::Server {

using DCC::Shared::DCCSyncCmd;
using SyncCommands = std::vector<Ref<ISimCommand>>;

// Thrown for commands that would fail in any state. They are reported without diagnostics, because those would only
// make reports of the same error look different.
QZ_EXCEPTION(UnsupportedCommandException, InvalidOperationException, "Nothing handles the command.");

static std::string TextOfTime(DateTime time) { return Format("{0} ({1})", time, time.Ticks()); }

CommandReplay::CommandReplay(const Host& host, std::string_view commands, std::string_view additionalDataJson)
    : _host(host), _sentCommands(commands), _additionalDataJson(additionalDataJson),
      _batch(host.Player.ReadCommands(commands)), _serverStartTime(host.Player.Shared.Time->CoordinatedNow()),
      _simStartNow(Sim().Now()) {}

void CommandReplay::Run() {
    for (size_t index = 0; index < _batch.Commands.size(); ++index) {
        CheckTime(*_batch.Commands[index]);
        try {
            Replay(index);
        } catch (const DCC::Shared::InvalidDCCVersionException&) {
            throw; // the client reacts by updating its content patch
        } catch (const UnsupportedCommandException&) {
            throw;
        } catch (...) {
            const std::exception_ptr failure = std::current_exception();
            throw DiagnosedException(Diagnose(index, failure), failure);
        }
    }
    _host.Player.Diagnostics->RecordCommandBatch(_batch);
}

void CommandReplay::CheckTime(const TimeStampedSimCommand& stamped) const {
    const DateTime time = stamped.Time().ToDateTime(), simNow = Sim().Now().ToDateTime();
    const auto describe = [&](std::string_view what) {
        return Format("{0}. qzid: {1} serverTime: {2}, coordinatedServerTime: {3}, cmdTime: {4}, cmd: {5}, "
                      "clientSendTime: {6}",
                      what, Sim().SharedExternalIDs().QzID, TextOfTime(_host.UtcNow), TextOfTime(_serverStartTime),
                      TextOfTime(time), stamped, TextOfTime(_batch.ClientSendTimestamp));
    };
    const TimeSpan ahead = time - _serverStartTime;
    if (ahead > cOutOfSyncAllowedFutureDeltaExcept)
        throw InvalidOperationException(describe("Invalid command time (EXCEPTION)"));
    if (ahead > cOutOfSyncAllowedFutureDeltaWarn)
        QzLogger::LogError("DLLExports", "{0}", describe("Invalid command time (WARN)"));
    // If the simulation is ahead of the server, its time stands still until the server has caught up. Until then, it is
    // normal for commands to be older than the simulation.
    if (time < simNow && simNow <= _serverStartTime)
        QzLogger::LogWarning("DLLExports", "{0}, sim.Now: {1}",
                             describe("Invalid command time. Command time in the past compared to sim time"),
                             TextOfTime(simNow));
}

void CommandReplay::Replay(size_t index) {
    PlayerServices& player = _host.Player;
    const std::string step =
        Format("Command[{0}].{1}", index, ObjectOf(_batch.Commands[index]->Command().Get())->GetType().Name());
    const auto timed = _host.Tracing.Measure(step);
    const auto updateTo = [&player](DateTime time) { // never backwards: the client's clock may have been set back
        if (time > player.Shared.Time->StableNow()) player.Shared.GameSystems->UpdateStableTimeTo(time);
    };
    {
        const auto update = _host.Tracing.Measure(step + ".UpdateTo");
        updateTo(_batch.Commands[index]->Time().ToDateTime());
    }
    UsePatchOf(index);

    const TimeStampedSimCommand& stamped = *_batch.Commands[index];
    ISimCommand& command = *stamped.Command();
    // Players may only send time updates, and commands that the content has rules for. All other commands come from the
    // server.
    if (!stamped.Command().As<Sim::SimCommand>() && !stamped.Command().As<SyncSimUpdateCmd>())
        throw UnsupportedCommandException(Format("Only the server sends '{0}'", ObjectOf(&command)->GetType()));
    const auto handler = player.Shared.Commands->TryGetHandlerAs<ISimCommandHandler>(command);
    if (!handler)
        throw UnsupportedCommandException(
            Format("No ISimCommandHandler found for command '{0}'", ObjectOf(&command)->ToString()));
    // Looks up the instances that the command refers to, because its processing may depend on them. The lookup is
    // repeated after time updates and sync commands, because they may replace the instances.
    const auto resolve = [&] {
        if (const Ref<Simulation> sim = handler->Sim()) command.ResolveSimInstances(*sim);
    };
    resolve();
    const bool isServerFirst =
        handler->GetProcessingDetails(command)->Synchronization() == CommandSynchronization::RunBefore;
    if (isServerFirst) {
        updateTo(_serverStartTime - cServerFirstAllowedPastDelta);
        resolve();
    }
    const SyncCommands syncCommands = isServerFirst ? PrepareServerFirst(*handler, command) : SyncCommands();
    ApplySyncCommands(syncCommands, CommandSynchronization::RunBefore);
    resolve(); // the sync commands may have replaced the instances
    {
        const auto handle = _host.Tracing.Measure(step + ".Handle");
        if (isServerFirst || !handler->Sim())
            handler->Handle(command);
        else
            HandleAndCompare(*handler, stamped);
    }
    ApplySyncCommands(syncCommands, CommandSynchronization::RunAfter);
    player.Diagnostics->RecordCommand(stamped);
    CollectState();
}

void CommandReplay::UsePatchOf(size_t index) {
    const auto sync = _batch.Commands[index]->Command().As<DCCSyncCmd>();
    if (!sync || sync->VersionHash == Sim().DynamicDataHash) return;
    Sim().DynamicDataHash = sync->VersionHash;
    _host.Player.Reopen();
    _batch = _host.Player.ReadCommands(_sentCommands);
}

SyncCommands CommandReplay::PrepareServerFirst(ISimCommandHandler& handler, const ISimCommand& command) {
    if (_batch.Commands.size() != 1)
        throw InvalidOperationException(
            Format("There was a server first command in a batch of {0} sim commands", _batch.Commands.size()));
    if (!handler.ValidateAdditionalData(command, _additionalDataJson))
        throw InvalidOperationException("ValidateAdditionalData Failed");
    return handler.GenerateSyncCommands(command);
}

// Before these commands, the parts of the state hash are logged even if the hashes are equal, because a lot may have
// gone wrong before the client sends one of them.
static constexpr std::string_view cTraced[] = {"EvaluateSegmentationTreesCmd", "SetAppReviewStateCmd"};

static void RequireEqualHashes(const Simulation& sim, const ISimCommand& command, bool isBefore, int32_t client) {
    const std::string_view name = ObjectOf(&command)->GetType().Name();
    const int32_t server = sim.GetStateHash();
    if (client != server || (isBefore && std::ranges::find(cTraced, name) != std::end(cTraced))) {
        std::string parts;
        sim.GetStateHashDebug(name, false, isBefore, parts); // logs the parts of the hash
    }
    if (client != server)
        throw InvalidOperationException(
            Format("{0}-command simulation state hashes do not match (client: {1}, server: {2})",
                   isBefore ? "Pre" : "Post", client, server));
}

void CommandReplay::HandleAndCompare(ISimCommandHandler& handler, const TimeStampedSimCommand& stamped) {
    const ISimCommand& command = *stamped.Command();
    RequireEqualHashes(*handler.Sim(), command, true, stamped.StateHashBefore());
    handler.Handle(*stamped.Command());
    RequireEqualHashes(*handler.Sim(), command, false, stamped.StateHashAfter());
}

static void AddTo(JsonObject& response, std::string_view list, JsonValue item) {
    JsonValue& items = response.Edit(list);
    if (items.IsNull()) items = JsonArray();
    items.Edit<JsonArray>().Add(std::move(item));
}

void CommandReplay::ApplySyncCommands(const SyncCommands& commands, CommandSynchronization when) {
    for (const Ref<ISimCommand>& command : commands) {
        const Ref<ICommandHandler> handler = _host.Player.Shared.Commands->TryGetHandler(*command);
        if (!handler)
            throw InvalidOperationException(
                Format("No ICommandHandler found for command '{0}'", ObjectOf(command.Get())->ToString()));
        if (handler->GetProcessingDetails(*command)->Synchronization() != when) continue;
        handler->Handle(*command);
        AddTo(_response, "sync_commands", Serialization::SerializationUtil::SerializeToBase64(command));
    }
}

std::string CommandReplay::State() const {
    return _host.Player.Shared.Store->RetrievePersistencyData(
        PersistenceFlags::None, PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
}

void CommandReplay::CollectState() {
    if (_host.Environment.CollectState == EnvConfig::State::None) return;
    std::string state = State();
    if (_host.Environment.CollectState == EnvConfig::State::Hash)
        AddTo(_response, "state_hashes", Core::Hashing::HashingExt::FNVHash(state));
    else
        AddTo(_response, "state_data", std::move(state));
}

// Returns the values of the command's own fields, and then those of its base classes.
static JsonObject DumpMembers(const Object& command) {
    JsonObject members;
    for (const Type* type = &command.GetType(); type; type = type->Base())
        for (const Field& field : type->Fields())
            if (!members.Contains(field.name)) members.Set(field.name, field.Read(command).ToString());
    return members;
}

JsonObject CommandReplay::Diagnose(size_t index, const std::exception_ptr& failure) const {
    const TimeStampedSimCommand& stamped = *_batch.Commands[index];
    const Object& command = *ObjectOf(stamped.Command().Get());
    JsonArray commands;
    for (const auto& each : _batch.Commands) commands.Add(each->ToString());
    IPersistencyStore& store = *_host.Player.Shared.Store;
    Ref<QzServerTelemetrySession> session;
    store.TryLoad<QzServerTelemetrySession>(QzServerTelemetrySession::PID(), PersistentLoadOp::ReadOnly, session);

    JsonObject findings{{"cmdIndex", index},
                        {"cmd.Time", TextOfTime(stamped.Time().ToDateTime())},
                        {"cmd.Command", command.ToString()},
                        {"cmd.Command.Members", WithoutSecrets(DumpMembers(command))},
                        {"simCommandBatch.ClientSendTimestamp", TextOfTime(_batch.ClientSendTimestamp)},
                        {"simCommandBatch.Commands", commands},
                        {"simCommandBatch.SessionID", _batch.SessionID},
                        {"simCommandBatch.SequenceID", _batch.SequenceID},
                        {"sessionID", session ? session->ServerSessionID : ""},
                        {"timeProvider", _host.Player.Shared.Time->ToString()},
                        {"serverStartTime", TextOfTime(_serverStartTime)},
                        {"simStartNow", TextOfTime(_simStartNow.ToDateTime())},
                        {"sim.Now", TextOfTime(Sim().Now().ToDateTime())}};
    try {
        std::rethrow_exception(failure);
    } catch (const SimInstanceNotFoundException&) {
        JsonArray instances;
        for (const Ref<ISimInstance>& instance : Sim().SimInstances())
            if (instance)
                instances.Add(Format("{0}: {1}", instance->InstanceID(), instance.AsObject()->GetType().Name()));
        findings.Set("sim.Instances", instances);
    } catch (...) {
    }
    findings.Set("diagnostic_history", _host.Player.Diagnostics->History());
    return findings;
}

} // namespace Brackwen::Server
