/*
 * Makes the types of the meta game known to the runtime, in three steps: content classes with the
 * contexts that expressions see, then the simulation and what is stored or sent with it, and last
 * the commands, which are left to a function for each area.
 */
#include "BrackwenSim/meta/MetaTypes.h"

#include "BrackwenSim/DCC/ProtoContentDownload.h"
#include "BrackwenSim/meta/EnvConfig.h"
#include "BrackwenSim/meta/MetaSimContext.h"
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/ProtoSimCommand.h"
#include "BrackwenSim/meta/content/ContentCommands.h"
#include "BrackwenSim/meta/effects/ABTestingEffects.h"
#include "BrackwenSim/meta/player/Player.h"
#include "BrackwenSim/meta/player/PlayerCommands.h"
#include "BrackwenSim/meta/resources/ProtoCheatResource.h"
#include "BrackwenSim/meta/resources/ResourceInventory.h"
#include "BrackwenSim/meta/settings/ProtoMiscellaneous.h"
#include "BrackwenSim/meta/stats/ReportStatCmd.h"
#include "BrackwenSim/meta/tags/SerializableRemovalToken.h"
#include "BrackwenSim/meta/time/DebugTimeCommands.h"
#include "BrackwenSim/meta/time/SchedulerGameSystem.h"
#include "BrackwenSim/meta/time/SyncServerFirstCmd.h"
#include "BrackwenSim/meta/time/SyncTimeScaleCmd.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterMetaTypes() {
    // Content.
    Types::Register("BrackwenSim",
                    {&TypeOf<Proto::ProtoCheatResource>(), &TypeOf<Proto::ProtoContentDownload>(),
                     &TypeOf<Proto::ProtoMiscellaneous>(), &TypeOf<Proto::ProtoPlayer>(),
                     &TypeOf<Proto::ProtoPlayerTitleOption>(), &TypeOf<Proto::ProtoPortraitOption>(),
                     &TypeOf<Proto::ProtoResource>(), &TypeOf<Proto::ProtoSimCommandCollection>(),
                     &TypeOf<Proto::ProtoStat>(), &TypeOf<Proto::ProtoStatTrackingConfig>(),
                     &TypeOf<GlobalContexts::Env>(), &TypeOf<MetaSimContext>(),
                     &TypeOf<Proto::ActivateABTestingEffect>(), &TypeOf<Proto::DeactivateABTestingEffect>()});
    // What is stored and sent. What these mention comes along.
    Types::Register("BrackwenSim",
                    {&TypeOf<MetaSimulation>(), &TypeOf<PortraitItem>(), &TypeOf<ScheduledItemCollection>(),
                     &TypeOf<SerializableRemovalToken>(), &TypeOf<SyncServerFirstCmd>(), &TypeOf<SyncTimeScaleCmd>()});

    // Command handlers are found by their path, such as "meta_sim_commands.set_player_name", and
    // ProtoSimCommandCollection looks them up while it reads content. So this has to run before
    // content is parsed: an entry whose handler isn't registered by then is recorded as an error
    // and left out. A handler that is never registered also escapes the check for missing entries,
    // since that check goes through the registered ones.
    RegisterContentCommands();
    RegisterDebugTimeCommands();
    RegisterPlayerCommands();
    RegisterStatCommands();
}

} // namespace Brackwen::Sim
