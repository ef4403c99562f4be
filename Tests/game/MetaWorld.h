#pragma once
// MetaWorld provides test content, a store and command handlers for a player's simulation. It can stand for a client or
// a server. Replay() applies a client's batch of commands on a new server.
#include "content/compiler/ProtoDataStore.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimArchiver.h"
#include "game/MetaSimBuilder.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/player/ABMetaData.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"
#include "runtime/time/ManualClock.h"
#include "simulation/persistency/LazyPersistencyStore.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::MetaTest {

namespace IDs = HardCodedProtoIDs;

// Buys tickets for chips, and refunds a random number of the chips.
class BuyTicketsCmd final : public MetaCommand {
public:
    explicit BuyTicketsCmd(int32_t count = 0) : Count(count) {}
    static void Describe(DescriptionOf<BuyTicketsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;

    int32_t Count;
};

// Returns the content that most tests use. It is compiled only once.
const Ref<ProtoDataRoot>& Content();
// Registers all types, and compiles content from the JSON text of a source file. Prints any errors.
Ref<ProtoDataRoot> Compile(std::string_view json);
Ref<ProtoDataRoot> CompileWithAllCommands(std::string_view json); // adds an empty entry for each missing command

class MetaWorld {
public:
    explicit MetaWorld(Ref<IProtoResolver> content = Content());

    // Creates a player without storing it. Simulations don't receive each other's events, even on the same thread.
    Ref<MetaSimulation> NewPlayer(int64_t seed) const;
    Ref<ISimTimePolicy> NewTimePolicy() const;
    Ref<ISimCommandHandler> HandlerOf(const ISimCommand& command) const {
        return commands->TryGetHandlerAs<ISimCommandHandler>(command);
    }
    void Handle(const Ref<ISimCommand>& command) const { HandlerOf(*command)->Handle(*command); }

    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    Ref<IProtoResolver> content;
    Ref<LazyPersistencyStore> store;
    Ref<MetaSimBuilder> builder;
    Ref<SimpleSimulationProvider<MetaSimulation>> player = New<SimpleSimulationProvider<MetaSimulation>>();
    Ref<SharedValueViewResolver> views;
    Ref<CommandHandlerRegistry> commands = New<CommandHandlerRegistry>();
};

// Applies a batch of commands on a new server, which loads the player from `state` and writes the new state back to it.
// Returns the first command whose state hash differs from the client's, or an empty string.
std::string Replay(std::string& state, const std::string& sentBatch, const Ref<IProtoResolver>& content = Content());

} // namespace Brackwen::Sim::MetaTest
