#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureEvents.h"
#include "game/commands/SimCommandHandlers.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterAdventureTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoAdventure>(), &TypeOf<ProtoAdventurePoint>(),
                                    &TypeOf<ProtoStateDefinitions>(), &TypeOf<AdventurePointStarsUpdatedEvent>()});
    SimCommandHandlers::Register({&TypeOf<ClaimAdventureCmd>(), &TypeOf<SeenAdventureUnlockCmd>(),
                                  &TypeOf<SeenAdventureCompletedCmd>(), &TypeOf<SeenAdventurePointActivateCmd>(),
                                  &TypeOf<SeenAdventurePointUnlockCmd>(), &TypeOf<SeenAdventurePointCompletedCmd>(),
                                  &TypeOf<DEBUG_ScheduleAdventureCmd>(), &TypeOf<DEBUG_UnlockAdventureCmd>(),
                                  &TypeOf<DEBUG_UnlockAdventurePointCmd>(), &TypeOf<DEBUG_CompleteAdventureCmd>(),
                                  &TypeOf<DEBUG_CompleteAdventurePointCmd>(), &TypeOf<DEBUG_ExpireAdventureCmd>(),
                                  &TypeOf<DEBUG_CompleteCampaignCmd>()});
}

} // namespace Brackwen::Sim
