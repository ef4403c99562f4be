#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupBundles.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/telemetry/LinkIdManager.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterPowerupTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoGlobalPowerup>(), &TypeOf<ProtoPowerupReinforcementConfig>(),
                                    &TypeOf<ProtoPrebingoPowerupRoll>(), &TypeOf<LinkIdManager>()});
    SimCommandHandlers::Register({&TypeOf<ClearPowerupBundleCmd>(), &TypeOf<DEBUG_CheatRollPowerupBundleCmd>(),
                                  &TypeOf<DEBUG_ActivateGlobalPowerupCmd>(),
                                  &TypeOf<DEBUG_DeactivateGlobalPowerupCmd>(),
                                  &TypeOf<DEBUG_DeactivateAllGlobalPowerupsCmd>(),
                                  &TypeOf<IncrementSkippedPowerupRollsCmd>(), &TypeOf<PlayerClosedPowerupRollCmd>(),
                                  &TypeOf<RollPowerupBundleCmd>(), &TypeOf<SeenPowerupReinforcementCmd>()});
}

} // namespace Brackwen::Sim
