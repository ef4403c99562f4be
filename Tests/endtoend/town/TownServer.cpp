#include "endtoend/town/TownServer.h"

#include "game/ContentOfState.h"
#include "serialization/SerializationUtil.h"

namespace EndToEnd {

using Serialization::SerializationUtil::DeserializeFromBase64;

TownServer::TownServer(std::vector<uint8_t> compiledContent) : _compiledContent(std::move(compiledContent)) {
    _versions->Add("town", "", LoadContent(_compiledContent, LoadType::Deferred));
    _versions->SetDefault("town", "");
}

void TownServer::AddPatch(const std::string& json) {
    const Ref<ProtoDataRoot> content = LoadContent(_compiledContent, LoadType::Deferred);
    DCC::Shared::DCCPatcher patcher;
    PatchContent(patcher, content, json);
    _versions->Add("town", NameOfPatch(json), content);
}

std::string TownServer::Replay(std::string_view state, std::string_view batch) {
    const auto read = [&] { return DeserializeFromBase64<SimCommandBatch>(batch, _game.messages, false).Commands; };
    Sim::OpenState(*_game.store, *_versions, state, Town::cID.PersistenceID());
    auto commands = read();
    for (size_t i = 0; i < commands.size(); ++i) {
        if (const auto patch = commands[i]->Command().As<UsePatchCmd>()) {
            UsePatch(*commands[i], *patch);
            commands = read();
        }
        Replay(*commands[i]);
    }
    std::string next = _game.store->RetrievePersistencyData();
    _game.store->EjectPersistencyRecord();
    return next;
}

void TownServer::UsePatch(const TimeStampedSimCommand& stamped, const UsePatchCmd& command) {
    const Ref<Town> town = _game.store->Load<Town>();
    town->UpdateTo(stamped.Time());
    town->DynamicDataHash = command.Patch;
    Sim::ReopenState(*_game.store, *_versions, Town::cID.PersistenceID());
}

static void RequireEqual(std::string_view when, const TimeStampedSimCommand& stamped, int32_t client, int32_t server) {
    if (client != server)
        throw OutOfSyncException(Format("{0} {1}: state hashes do not match (client: {2}, server: {3})", when,
                                        stamped.ToString(), client, server));
}

void TownServer::Replay(const TimeStampedSimCommand& stamped) {
    const Ref<Town> town = _game.store->Load<Town>();
    town->UpdateTo(stamped.Time());
    ISimCommand& command = *stamped.Command();
    const Ref<ISimCommandHandler> handler = _game.HandlerOf(command);
    if (!handler->Sim()) return handler->Handle(command); // a SyncSimUpdateCmd only advances the time
    command.ResolveSimInstances(*town);
    RequireEqual("Before", stamped, stamped.StateHashBefore(), town->GetStateHash());
    handler->Handle(command);
    RequireEqual("After", stamped, stamped.StateHashAfter(), town->GetStateHash());
}

} // namespace EndToEnd
