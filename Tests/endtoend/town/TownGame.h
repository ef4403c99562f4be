#pragma once
// What both sides have: the content, the player's stored documents, and the handlers of his commands.
//
//     TownGame game(clock, LoadContent(compiledContent, LoadType::Deferred));
//     game.store->SetPersistencyData(state, false);
//     game.HandlerOf(*command)->Handle(*command);
//     state = game.store->RetrievePersistencyData();
#include "endtoend/town/TownCommands.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace EndToEnd {

// Makes the types of this game, and of all that it stands on, known by name: the first thing that a process does.
void RegisterTypes();

class TownGame {
public:
    // The clock must outlive all that comes from here.
    TownGame(const IClock& clock, Ref<IProtoResolver> content);

    const Ref<IProtoResolver> content;
    const Ref<LazyPersistencyStore> store;
    const Ref<Serialization::TypeHandler::Cache> messages; // to read what is sent: it comes to refer to this content

    void SettleNewTown(int64_t seed);
    Ref<ISimCommandHandler> HandlerOf(const ISimCommand& command) const;

private:
    const IClock& _clock;
    CommandHandlerRegistry _handlers;
};

} // namespace EndToEnd
