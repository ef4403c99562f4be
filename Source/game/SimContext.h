#pragma once
// Contexts give expressions, requirements and random tables in the content access to a simulation and its random number
// generator.
//
//     "exp": "Sim.Player.QzID > 0"                               // in the content
//     const auto context = New<SimContext<MetaSimulation>>(sim);
//     if (requirement->CheckRequirements(context, handler)) …    // a ProtoRequirement<ISimContext<MetaSimulation>>
//
// MetaSimContext is the context for the player's simulation. Commands, quests and offers have their own contexts with
// additional properties.
#include "content/Names.h"
#include "runtime/objects/Ref.h"
#include "serialization/Markup.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Brackwen::Sim {

class IRandomContext {
public:
    static void Describe(DescriptionOf<IRandomContext>& type);

    virtual ~IRandomContext() = default;
    virtual Ref<IRandomNumberGenerator> Random() const = 0;
};

template<class T> class ISimContext {
public:
    static void Describe(DescriptionOf<ISimContext>& type) { type.Property("Sim", &ISimContext::Sim); }

    virtual ~ISimContext() = default;
    virtual Ref<T> Sim() const = 0; // may be null
};

template<class T> class SimContext : public Object, public ISimContext<T> {
public:
    explicit SimContext(Ref<T> sim = {}) : _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<SimContext>& type) {
        type.template Implements<ISimContext<T>>().Mark(Serialization::SerializedType());
    }

    Ref<T> Sim() const override { return _sim; }
    void SetSim(Ref<T> sim) { _sim = std::move(sim); }

private:
    Ref<T> _sim;
};

} // namespace Brackwen::Sim
