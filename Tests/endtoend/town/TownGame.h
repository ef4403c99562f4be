#pragma once
// Client and server each have a TownGame: the content, the player's documents, and the command handlers.
//
//     TownGame game(clock, LoadContent(compiledContent, LoadType::Deferred));
//     game.store->SetPersistencyData(state, false);
//     game.HandlerOf(*command)->Handle(*command);
//     state = game.store->RetrievePersistencyData();
#include "endtoend/town/TownCommands.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace EndToEnd {

// Registers the types of this game and of the libraries that it uses. Must be called once during startup.
void RegisterTypes();

class TownGame {
public:
    // `clock` must outlive this object and everything that it loads.
    TownGame(const IClock& clock, Ref<IProtoResolver> content);

    const Ref<IProtoResolver> content;
    const Ref<LazyPersistencyStore> store;
    const Ref<Serialization::TypeHandler::Cache> messages; // deserializes messages that refer to objects in `content`

    void SettleNewTown(int64_t seed);
    Ref<ISimCommandHandler> HandlerOf(const ISimCommand& command) const;

private:
    const IClock& _clock;
    CommandHandlerRegistry _handlers;
};

} // namespace EndToEnd
