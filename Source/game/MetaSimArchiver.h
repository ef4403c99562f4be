#pragma once
// MetaSimArchiver reads and writes the player's simulation as a document in the player's store.
//
//     archivers->Register<MetaSimulation>(New<MetaSimArchiver>(protoResolver, [=] {
//         return New<MetaSimulation>(New<DirectEventDispatcher>(), protoResolver, timePolicy, host);
//     }));
//     auto sim = store->Load<MetaSimulation>(MetaSimulation::PID());
#include "game/MetaSimulation.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Brackwen::Sim::Meta {

class MetaSimArchiver final : public DefaultArchiver<MetaSimulation> {
public:
    using Maker = std::function<Ref<MetaSimulation>()>;

    // `protoResolver` resolves references to content. `make` creates an empty simulation, into which the stored data is
    // then read.
    MetaSimArchiver(Ref<IProtoResolver> protoResolver, Maker make)
        : _protoResolver(std::move(protoResolver)), _make(std::move(make)) {}

    // Also reads states that some builds wrote in a different order than their metadata says.
    bool TryRecover(Serialization::Reader& reader, Value& value) const override;

protected:
    Ref<Serialization::TypeHandler::Cache> CreateNewCache() const override;

private:
    Ref<IProtoResolver> _protoResolver;
    Maker _make;
};

} // namespace Brackwen::Sim::Meta
