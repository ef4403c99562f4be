#pragma once
// Content, a command with rules, and a player whose document lies in a store: on the client, and on a server that loads
// it for each batch.
#include "BrackwenSim/DCC/ABMetaData.h"
#include "BrackwenSim/content/HardCodedProtoIDs.h"
#include "BrackwenSim/content/ProtoDataStore.h"
#include "BrackwenSim/meta/MetaSimArchiver.h"
#include "BrackwenSim/meta/MetaSimBuilder.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"
#include "BrackwenSim/meta/player/Player.h"
#include "BrackwenSim/meta/resources/ResourceInventory.h"
#include "BrackwenSim/meta/shared/MetaSharedKeys.h"
#include "BrackwenSim/meta/shared/SharedValueViewResolver.h"
#include "QzDeferredSim/persistency/LazyPersistencyStore.h"
#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::MetaTest {

namespace IDs = Proto::HardCodedProtoIDs;

// Buys tickets for chips, and gives back some of them by chance.
class BuyTicketsCmd final : public Object, public ISimCommand {
public:
    explicit BuyTicketsCmd(int32_t count = 0) : Count(count) {}
    static void Describe(DescriptionOf<BuyTicketsCmd>& type);

    int32_t Count;
};

class BuyTicketsHandler final : public SimCommandHandlerBackedByProto<MetaSimulation, BuyTicketsCmd> {
public:
    using SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto;

protected:
    void ApplySimConsequences(Context& context) override;
    FetchRequests MakeFetchRequests(const Ref<MetaSimulation>& sim, const BuyTicketsCmd& command) override;
};

// Compiled once.
const Ref<Proto::ProtoDataRoot>& Content();
// From the text of a source file, with whatever else there is to register. Errors are printed.
Ref<Proto::ProtoDataRoot> Compile(std::string_view json);

class MetaWorld {
public:
    explicit MetaWorld(Ref<IProtoResolver> content = Content());

    // Who has nothing stored yet. Simulations hear nothing of each other, as if each had a thread of its own.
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

} // namespace Brackwen::Sim::MetaTest
