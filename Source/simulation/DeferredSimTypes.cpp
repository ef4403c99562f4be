#include "simulation/DeferredSimTypes.h"

#include "content/compiler/ContentTypes.h"
#include "runtime/types/Types.h"
#include "simulation/SimObject.h"
#include "simulation/Simulation.h"
#include "simulation/commands/SyncSimUpdateCmd.h"
#include "simulation/commands/TimeStampedSimCommand.h"
#include "simulation/persistency/LazyRootObject.h"
#include "simulation/random/GuardedRandom.h"
#include "simulation/random/LCGRandomAdapter.h"
#include "simulation/time/ElapsedTimeSimTimePolicy.h"
#include "simulation/time/ScaledTimeProvider.h"
#include "simulation/time/SteadySimTimePolicy.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace Qz::DeferredSim {

void RegisterDeferredSimTypes() {
    Brackwen::Sim::Proto::RegisterContentTypes();
    Types::Register({&TypeOf<Simulation>(), &TypeOf<SimObject>(), &TypeOf<GuardedRandomOf<IRandomNumberGenerator>>(),
                     &TypeOf<LCGRandomAdapter>(), &TypeOf<ElapsedTimeSimTimePolicy::ElapsedTimeData>(),
                     &TypeOf<WallClockSimTimePolicy::WallClockTimeData>(), &TypeOf<SteadySimTimePolicy>(),
                     &TypeOf<ScaledTimeProvider>(), &TypeOf<SimCommandBatch>(), &TypeOf<SyncSimUpdateCmd>(),
                     // The player's documents, in the current format and in the old one.
                     &TypeOf<std::vector<Ref<LazyRootObject>>>(),
                     &TypeOf<Dictionary<PersistenceID, Ref<LazyRootObject>>>(),
                     &TypeOf<LazilyLoadedRootObject<RemovedRootObjectData>>(), &TypeOf<Array<RefEntry>>()});
}

} // namespace Qz::DeferredSim
