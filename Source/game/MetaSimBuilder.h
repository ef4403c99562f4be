#pragma once
// MetaSimBuilder creates players' simulations: empty ones, into which stored data is read, and complete ones for new
// players.
//
//     auto builder = New<MetaSimBuilder>(protoResolver, timePolicy, MetaSimulation::Host{store, telemetry});
//     archivers->Register<MetaSimulation>(New<MetaSimArchiver>(protoResolver, [=] { return builder->Create(); }));
//     Ref<MetaSimulation> sim = builder->CreateNew({.Seed = seed, .QzID = qzID});
#include "game/MetaSimulation.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Sim::Meta {

class MetaSimBuilder : public Object {
public:
    MetaSimBuilder(Ref<IProtoResolver> protoResolver, Ref<ISimTimePolicy> simTimePolicy, MetaSimulation::Host host)
        : _protoResolver(std::move(protoResolver)), _simTimePolicy(std::move(simTimePolicy)), _host(std::move(host)) {}

    Ref<MetaSimulation> Create() const;
    // Creates the simulation of a new player. The result depends only on the options and the content.
    Ref<MetaSimulation> CreateNew(const NewGameOptions& options) const;

private:
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimTimePolicy> _simTimePolicy;
    MetaSimulation::Host _host;
};

} // namespace Brackwen::Sim::Meta
