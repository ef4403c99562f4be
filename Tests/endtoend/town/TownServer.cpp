#include "endtoend/town/TownServer.h"

#include "serialization/SerializationUtil.h"

namespace EndToEnd {

using Serialization::SerializationUtil::DeserializeFromBase64;

std::string TownServer::Replay(std::string_view state, std::string_view batch) {
    _game.store->SetPersistencyData(state, false);
    const auto sent = DeserializeFromBase64<SimCommandBatch>(batch, _game.messages, false);
    for (const Ref<TimeStampedSimCommand>& stamped : sent.Commands) Replay(*stamped);
    std::string next = _game.store->RetrievePersistencyData();
    _game.store->EjectPersistencyRecord();
    return next;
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
    if (!handler->Sim()) return handler->Handle(command); // only brought the time
    command.ResolveSimInstances(*town);
    RequireEqual("Before", stamped, stamped.StateHashBefore(), town->GetStateHash());
    handler->Handle(command);
    RequireEqual("After", stamped, stamped.StateHashAfter(), town->GetStateHash());
}

} // namespace EndToEnd
