#include "game/MetaSimObject.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta {

Ref<MetaSimulation> MetaSimObject::MetaSim() const { return Sim().As<MetaSimulation>(); }

void MetaSimObject::OnSimLoaded() {
    SimObject::OnSimLoaded();
    Listen(_events);
}

void MetaSimObject::Resubscribe() {
    _events.UnsubscribeAll();
    Listen(_events);
}

void MetaSimObject::OnSimChanged(const Ref<Simulation>&, const Ref<Simulation>& newSim) {
    _events.UnsubscribeAll();
    if (newSim) Listen(_events);
}

} // namespace Brackwen::Sim::Meta
