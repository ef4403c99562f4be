#include "server/GameClient.h"

#include "game/ContentOfState.h"
#include "game/DCCSyncCmd.h"
#include "serialization/SerializationUtil.h"
#include "server/GameContent.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Server {

// Returns the store with the compiled content. Enables debug commands, because tests use them.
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
    unsent.clear();
    OpenState(*_shared.Store, *_content.Store, state);
}

void GameClient::AddPatch(const std::string& hash, const JsonObject& files) {
    DCC::Shared::HashToConfigs configs;
    for (const auto& [name, json] : files) configs.Add(name + hash, {name, name + hash, json.ToJson()});
    _content.Add(std::string(cContent), hash, configs, {});
}

void GameClient::Advance() { _shared.GameSystems->UpdateStableTimeTo(_shared.Time->CoordinatedNow()); }

void GameClient::Do(const Ref<ISimCommand>& command) {
    if (!TryDo(command)) throw InvalidOperationException("The player can't do it: " + command.AsObject()->ToString());
}

bool GameClient::CanDo(ISimCommand& command) {
    Advance();
    try {
        command.ResolveSimInstances(Sim());
    } catch (const SimInstanceNotFoundException&) {
        return false; // the command refers to an object that no longer exists
    }
    return HandlerOf(command)->CanExecuteCommand(command, *NullFailedPreconditionHandler::Singleton());
}

bool GameClient::TryDo(const Ref<ISimCommand>& command) {
    if (!CanDo(*command)) return false;
    const SimTime now = Sim().Now();
    const int32_t before = Sim().GetStateHash();
    HandlerOf(*command)->Handle(*command);
    unsent.push_back(New<TimeStampedSimCommand>(now, command, before, Sim().GetStateHash()));
    return true;
}

Ref<ISimCommandHandler> GameClient::HandlerOf(const ISimCommand& command) const {
    return _shared.Commands->TryGetHandlerAs<ISimCommandHandler>(command);
}

bool GameClient::IsServerFirst(const ISimCommand& command) const {
    return HandlerOf(command)->GetProcessingDetails(command)->Synchronization() == CommandSynchronization::RunBefore;
}

void GameClient::DoAfterServer(const Ref<ISimCommand>& command, const SendBatch& send) {
    Advance();
    unsent.push_back(New<TimeStampedSimCommand>(Sim().Now(), command, 0, 0));
    const JsonValue response = send(TakeBatch());
    for (const JsonValue& sync : response["sync_commands"].As<JsonArray>()) {
        const auto first =
            Serialization::SerializationUtil::DeserializeFromBase64<Ref<ISimCommand>>(sync.As<std::string>(), false);
        HandlerOf(*first)->Handle(*first);
    }
    HandlerOf(*command)->Handle(*command);
}

void GameClient::UsePatch(const std::string& hash, const SendBatch& send) {
    const auto sync = New<DCC::Shared::DCCSyncCmd>();
    sync->VersionHash = hash;
    DoAfterServer(sync, [&](const std::string& batch) {
        const JsonValue response = send(batch);
        _content.Store->Use(cContent, hash);
        return response;
    });
}

std::string GameClient::TakeBatch() {
    return Serialization::SerializationUtil::SerializeToBase64(
        SimCommandBatch{_clock.UtcNow(), std::exchange(unsent, {}), "session", ++_batches});
}

std::string GameClient::State() const {
    return _shared.Store->RetrievePersistencyData(PersistenceFlags::None,
                                                  PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
}

} // namespace Brackwen::Server
