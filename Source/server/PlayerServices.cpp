#include "server/PlayerServices.h"

#include "game/shared/MetaSharedKeys.h"
#include "serialization/SerializationUtil.h"

namespace Brackwen::Server {

PlayerServices::PlayerServices(const IClock& clock, const Ref<GlobalContexts::Env>& environment,
                               Ref<ProtoDataStore_Multi> versions)
    : Shared({.Clock = clock, .Content = versions, .Environment = environment}),
      Diagnostics(New<DiagnosticGameSystem>(Shared.Store)),
      Messages(Serialization::TypeHandler::Cache::Global()->CreateCache()), _versions(std::move(versions)),
      _commandsOf(_versions->LoadedData()) {
    const auto telemetry = New<TelemetryGameSystem>(Shared.Store);
    for (const Ref<ISynchronizedGameSystem>& system :
         {Ref<ISynchronizedGameSystem>(Diagnostics), Ref<ISynchronizedGameSystem>(telemetry)}) {
        Shared.Systems->AddSystem(system);
        system->RegisterArchivers(*Shared.Archivers);
    }
    Shared.Systems->SetOrder(SystemOrdering::PreStartSession, {&TypeOf<TelemetryGameSystem>()});
    MetaSharedKeys::RegisterKeys(SharedKeys);
    TryRegisterLoad(*Messages, _versions);
}

void PlayerServices::Use(const ContentVersion& version) {
    _versions->Use(version.StaticHash, version.DynamicHash);
    if (_commandsOf == _versions->LoadedData()) return;
    Shared.UseCommandsOf(*_versions);
    _commandsOf = _versions->LoadedData();
}

void PlayerServices::Open(std::string_view state) {
    Shared.Store->SetPersistencyData(state, false);
    Use(ReadContentVersion(*Shared.Store));
}

void PlayerServices::Reopen() { Open(Shared.Store->RetrievePersistencyData()); }

SimCommandBatch PlayerServices::ReadCommands(std::string_view base64) const {
    if (base64.empty()) throw ArgumentException("null or empty sim command data");
    return Serialization::SerializationUtil::DeserializeFromBase64<SimCommandBatch>(base64, Messages, false);
}

} // namespace Brackwen::Server
