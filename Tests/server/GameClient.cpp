#include "server/GameClient.h"

#include "game/ContentOfState.h"
#include "game/DCCSyncCmd.h"
#include "serialization/SerializationUtil.h"
#include "server/GameContent.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Server {

// Players of these tests are testers: they may use the commands of the debug menu.
static Ref<ProtoDataStore_Multi> WithContent(ContentVersions& content, GlobalContexts::Env& environment) {
    environment.Config.IsDebugEnv = true;
    content.SetStatic(CompiledContent(), std::string(GameClient::cContent));
    return content.Store;
}

GameClient::GameClient()
    : _shared({.Clock = _clock, .Content = WithContent(_content, *_environment), .Environment = _environment}) {}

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

void GameClient::Do(const Ref<ISimCommand>& command) { Apply(command, Advance()); }

bool GameClient::IsServerFirst(const ISimCommand& command) const {
    const auto handler = _shared.Commands->TryGetHandlerAs<ISimCommandHandler>(command);
    return handler->GetProcessingDetails(command)->Synchronization() == CommandSynchronization::RunBefore;
}

void GameClient::UsePatch(const std::string& hash) {
    const auto sync = New<DCC::Shared::DCCSyncCmd>();
    sync->VersionHash = hash;
    Advance();
    done.push_back(New<TimeStampedSimCommand>(Sim().Now(), sync, 0, 0));
}

void GameClient::Apply(const Ref<ISimCommand>& command, DateTime now) {
    const auto handler = _shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command);
    if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton()))
        throw InvalidOperationException("The player can't do it: " + command.AsObject()->ToString());
    const int32_t before = Sim().GetStateHash();
    handler->Handle(*command);
    done.push_back(New<TimeStampedSimCommand>(now, command, before, Sim().GetStateHash()));
}

std::string GameClient::TakeBatch() {
    return Serialization::SerializationUtil::SerializeToBase64(
        SimCommandBatch{SystemClock::Now(), std::exchange(done, {}), "session", ++_batches});
}

std::string GameClient::State() const {
    return _shared.Store->RetrievePersistencyData(PersistenceFlags::None,
                                                  PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
}

} // namespace Brackwen::Server
