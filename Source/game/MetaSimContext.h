#pragma once
// MetaSimContext is the context for content expressions that access the player's simulation.
//
//     _shouldShow->Evaluate(New<MetaSimContext>(sim));              // "exp": "Sim.Resources.Chips.Current > 500"
#include "game/SimContext.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

class MetaSimContext : public Object, public ISimContext<MetaSimulation>, public IRandomContext {
public:
    explicit MetaSimContext(Ref<MetaSimulation> sim = {}) : _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<MetaSimContext>& type);

    Ref<MetaSimulation> Sim() const override { return _sim; }
    void SetSim(Ref<MetaSimulation> sim) { _sim = std::move(sim); }
    Ref<IRandomNumberGenerator> Random() const override;

private:
    Ref<MetaSimulation> _sim;
};

} // namespace Brackwen::Sim::Meta
