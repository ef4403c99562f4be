#include "game/rewards/PlayerStanding.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPPersistence.h"

namespace Brackwen::Sim::Meta {

Ref<ProtoEconModifiers> MultipliersOf(const MetaSimulation& sim) { return sim.EconEQMetaData()->CurrentModifier(); }

int32_t TotalStarLevel(const MetaSimulation& sim) { return sim.AdventureManager()->GetStars(); }

bool HasBoughtSomething(const MetaSimulation& sim) { return sim.IAPPersistence()->TotalTransactionCount() > 0; }

} // namespace Brackwen::Sim::Meta
