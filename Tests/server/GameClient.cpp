#include "server/GameClient.h"

#include "game/ContentOfState.h"
#include "game/DCCSyncCmd.h"
#include "serialization/SerializationUtil.h"
#include "server/GameContent.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Server {

// Players of these tests are testers: they may use the commands of the debug menu.
static Ref<ProtoDataStore_Multi> WithContent(ContentVersions& content, GlobalContexts::Env& environment) {
    environment.Config.IsDebugEnv = true;
    content.SetStatic(CompiledContent(), std::string(GameClient::cContent));
    return content.Store;
}

const IClock& GameClient::RealClock() {
    static const SystemClock sClock;
    return sClock;
}

GameClient::GameClient(const IClock& clock)
    : _clock(clock),
      _shared({.Clock = _clock, .Content = WithContent(_content, *_environment), .Environment = _environment}) {}

void GameClient::Load(const std::string& state) {
    done.clear();
    OpenState(*_shared.Store, *_content.Store, state);
}

void GameClient::AddPatch(const std::string& hash, const JsonObject& files) {
    DCC::Shared::HashToConfigs configs;
    for (const auto& [name, json] : files) configs.Add(name + hash, {name, name + hash, json.ToJson()});
    _content.Add(std::string(cContent), hash, configs, {});
}

DateTime GameClient::Advance() {
    const DateTime now = _shared.Time->CoordinatedNow();
    _shared.GameSystems->UpdateStableTimeTo(now);
    return now;
}

void GameClient::Do(const Ref<ISimCommand>& command) {
    if (!TryDo(command)) throw InvalidOperationException("The player can't do it: " + command.AsObject()->ToString());
}

bool GameClient::TryDo(const Ref<ISimCommand>& command) {
    const DateTime now = Advance();
    try {
        command->ResolveSimInstances(Sim());
    } catch (const SimInstanceNotFoundException&) {
        return false; // what it is about has gone meanwhile
    }
    const auto handler = _shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command);
    if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton())) return false;
    const int32_t before = Sim().GetStateHash();
    handler->Handle(*command);
    done.push_back(New<TimeStampedSimCommand>(now, command, before, Sim().GetStateHash()));
    return true;
}

bool GameClient::IsServerFirst(const ISimCommand& command) const {
    const auto handler = _shared.Commands->TryGetHandlerAs<ISimCommandHandler>(command);
    return handler->GetProcessingDetails(command)->Synchronization() == CommandSynchronization::RunBefore;
}

void GameClient::UsePatch(const std::string& hash, const std::function<JsonValue(std::string batch)>& send) {
    const auto sync = New<DCC::Shared::DCCSyncCmd>();
    sync->VersionHash = hash;
    Advance();
    done.push_back(New<TimeStampedSimCommand>(Sim().Now(), sync, 0, 0));
    const JsonValue response = send(TakeBatch());
    _content.Store->Use(cContent, hash);
    const auto handle = [&](const Ref<ISimCommand>& command) {
        _shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command)->Handle(*command);
    };
    for (const JsonValue& command : response["sync_commands"].As<JsonArray>())
        handle(Serialization::SerializationUtil::DeserializeFromBase64<Ref<ISimCommand>>(command.As<std::string>(),
                                                                                         false));
    handle(sync);
}

std::string GameClient::TakeBatch() {
    return Serialization::SerializationUtil::SerializeToBase64(
        SimCommandBatch{_clock.UtcNow(), std::exchange(done, {}), "session", ++_batches});
}

std::string GameClient::State() const {
    return _shared.Store->RetrievePersistencyData(PersistenceFlags::None,
                                                  PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
}

} // namespace Brackwen::Server
