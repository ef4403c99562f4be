#include "game/rewards/PlayerStanding.h"

#include "content/ProtoCollection.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Sim::Meta {

namespace IDs = Proto::HardCodedProtoIDs;

Ref<Proto::ProtoEconModifiers> MultipliersOf(MetaSimulation& sim) {
    const auto all =
        sim.ProtoResolver()->GetOrDefaultByID<ProtoCollection<Proto::ProtoEconModifiers>>(IDs::EconEQ::ECON_MODIFIER);
    if (!all) return {};
    const auto context = New<MetaSimContext>(RefTo(&sim));
    for (const Ref<Proto::ProtoEconModifiers>& modifiers : *all)
        if (!modifiers->EconRequirement || modifiers->EconRequirement->CheckRequirements(context)) return modifiers;
    return {};
}

int32_t TotalStarLevel(const MetaSimulation& sim) {
    int32_t stars = 0;
    for (const Ref<ISimInstance>& instance : sim.SimInstances())
        if (const auto point = instance.As<Adventures::AdventurePoint>()) stars += point->Stars;
    return stars;
}

// Each purchase gives VIP points, and nothing takes them away.
bool HasBoughtSomething(const MetaSimulation& sim) {
    const Ref<Resource> points = sim.Resources()->Find(IDs::Resources::BelwickPoints);
    return points && points->Current() > 0;
}

} // namespace Brackwen::Sim::Meta
