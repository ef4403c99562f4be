#include "game/rewards/PlayerStanding.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPPersistence.h"

namespace Brackwen::Sim::Meta {

Ref<ProtoEconModifiers> MultipliersOf(const MetaSimulation& sim) { return sim.EconEQMetaData()->CurrentModifier(); }

int32_t TotalStarLevel(const MetaSimulation& sim) {
    int32_t stars = 0;
    for (const Ref<ISimInstance>& instance : sim.SimInstances())
        if (const auto point = instance.As<Adventures::AdventurePoint>()) stars += point->Stars;
    return stars;
}

bool HasBoughtSomething(const MetaSimulation& sim) { return sim.IAPPersistence()->TotalTransactionCount() > 0; }

} // namespace Brackwen::Sim::Meta
