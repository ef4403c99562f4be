#pragma once
// The builder makes players' simulations: empty ones, to be filled with what was stored, and complete ones for new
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
    // The same options with the same content always make the same player.
    Ref<MetaSimulation> CreateNew(const NewGameOptions& options) const;

private:
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimTimePolicy> _simTimePolicy;
    MetaSimulation::Host _host;
};

} // namespace Brackwen::Sim::Meta
