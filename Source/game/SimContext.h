#pragma once
// Content is evaluated for a context. Its expressions, requirements and random tables reach a simulation, and its
// random source, through that context.
//
//     "exp": "Sim.Player.QzID > 0"                               // in the content
//     const auto context = New<SimContext<MetaSimulation>>(sim);
//     if (requirement->CheckRequirements(context, handler)) …    // a ProtoRequirement<ISimContext<MetaSimulation>>
//
// MetaSimContext.h has the context of the player's simulation. Commands, quests and offers have contexts of their own,
// with more properties.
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
