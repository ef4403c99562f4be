#pragma once
// Content, a command with rules, and a player whose document is in a store: on the client, and on a server that loads
// it for each batch.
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

// Buys tickets for chips, and gives back some of them at random.
class BuyTicketsCmd final : public MetaCommand {
public:
    explicit BuyTicketsCmd(int32_t count = 0) : Count(count) {}
    static void Describe(DescriptionOf<BuyTicketsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;

    int32_t Count;
};

// The content of most of these tests, compiled once.
const Ref<ProtoDataRoot>& Content();
// Compiles the text of a source file, and registers what else is needed. Errors are printed.
Ref<ProtoDataRoot> Compile(std::string_view json);
Ref<ProtoDataRoot> CompileWithAllCommands(std::string_view json); // commands that aren't in the text have no rules

class MetaWorld {
public:
    explicit MetaWorld(Ref<IProtoResolver> content = Content());

    // A player with nothing stored yet. Simulations don't get each other's events, even on the same thread.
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

// Applies a batch of commands on a server, which only has the player's documents, and loads them again for it. Returns
// where its state differs from the client's, or an empty string.
std::string Replay(std::string& state, const std::string& sentBatch, const Ref<IProtoResolver>& content = Content());

} // namespace Brackwen::Sim::MetaTest
