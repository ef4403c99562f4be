/*
 * Makes the types of this layer known to the type registry in one call. The list covers simulation
 * objects, random generators, time data, commands and the containers of stored documents. It has
 * to run before anything looks these types up there.
 */
#include "QzDeferredSim/DeferredSimTypes.h"

#include "QzDeferredSim/commands/SyncSimUpdateCmd.h"
#include "QzDeferredSim/commands/TimeStampedSimCommand.h"
#include "QzDeferredSim/persistency/LazyRootObject.h"
#include "QzDeferredSim/random/GuardedRandom.h"
#include "QzDeferredSim/random/LCGRandomAdapter.h"
#include "QzDeferredSim/simulation/SimObject.h"
#include "QzDeferredSim/simulation/Simulation.h"
#include "QzDeferredSim/time/ElapsedTimeSimTimePolicy.h"
#include "QzDeferredSim/time/ScaledTimeProvider.h"
#include "QzDeferredSim/time/SteadySimTimePolicy.h"
#include "QzDeferredSim/time/WallClockSimTimePolicy.h"
#include "runtime/types/Types.h"

namespace Qz::DeferredSim {

// A template is covered just for the arguments written here: LazilyLoadedRootObject is listed for
// RemovedRootObjectData, and other data needs an entry of its own. For the elapsed and wall clock
// policies the nested data is listed, for the steady one the policy itself.
void RegisterDeferredSimTypes() {
    Types::Register({&TypeOf<Simulation>(), &TypeOf<SimObject>(), &TypeOf<GuardedRandom>(), &TypeOf<LCGRandomAdapter>(),
                     &TypeOf<ElapsedTimeSimTimePolicy::ElapsedTimeData>(),
                     &TypeOf<WallClockSimTimePolicy::WallClockTimeData>(), &TypeOf<SteadySimTimePolicy>(),
                     &TypeOf<ScaledTimeProvider>(), &TypeOf<SimCommandBatch>(), &TypeOf<SyncSimUpdateCmd>(),
                     // The player's documents, in today's form and in the old one.
                     &TypeOf<std::vector<Ref<LazyRootObject>>>(),
                     &TypeOf<Dictionary<PersistenceID, Ref<LazyRootObject>>>(),
                     &TypeOf<LazilyLoadedRootObject<RemovedRootObjectData>>(), &TypeOf<Array<RefEntry>>()});
}

} // namespace Qz::DeferredSim
