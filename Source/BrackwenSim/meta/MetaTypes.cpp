#include "BrackwenSim/meta/MetaTypes.h"

#include "BrackwenSim/DCC/ProtoContentDownload.h"
#include "BrackwenSim/meta/EnvConfig.h"
#include "BrackwenSim/meta/MetaSimContext.h"
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/ProtoSimCommand.h"
#include "BrackwenSim/meta/content/DCCSyncSimCommandHandler.h"
#include "BrackwenSim/meta/player/Player.h"
#include "BrackwenSim/meta/player/PlayerCommands.h"
#include "BrackwenSim/meta/resources/ResourceInventory.h"
#include "BrackwenSim/meta/tags/SerializableRemovalToken.h"
#include "BrackwenSim/meta/time/DebugTimeCommands.h"
#include "BrackwenSim/meta/time/SyncServerFirstCmd.h"
#include "BrackwenSim/meta/time/SyncTimeScaleCmd.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterMetaTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<MetaSimulation>(), &TypeOf<MetaSimContext>(), &TypeOf<Player>(),
                     &TypeOf<Proto::ProtoPlayer>(), &TypeOf<Proto::ProtoPlayerTitleOption>(),
                     &TypeOf<ResourceInventory>(), &TypeOf<Resource>(), &TypeOf<Proto::ProtoResource>(),
                     &TypeOf<Proto::ProtoSimCommandCollection>(), &TypeOf<SyncServerFirstCmd>(),
                     &TypeOf<SyncTimeScaleCmd>(), &TypeOf<Proto::ProtoContentDownload>(),
                     &TypeOf<GlobalContexts::Env>(), &TypeOf<TagCollection>(), &TypeOf<SerializableRemovalToken>()});
    SimCommandHandlers::Register(
        {SimCommandHandlerInfo::Of<DCC::Shared::DCCSyncSimCommandHandler>("meta_sim_commands.dcc_sync"),
         SimCommandHandlerInfo::Of<SetPlayerNameSimCommandHandler>("meta_sim_commands.set_player_name"),
         SimCommandHandlerInfo::Of<SetPlayerPortraitSimCommandHandler>("meta_sim_commands.set_player_portrait"),
         SimCommandHandlerInfo::Of<SetPlayerTitleCommandHandler>("meta_sim_commands.set_player_title"),
         SimCommandHandlerInfo::Of<DEBUG_SynchronizeTimeScaleCommandHandler>(
             "meta_sim_commands.DEBUG_synchronize_time_scale"),
         SimCommandHandlerInfo::Of<DEBUG_FastForwardSimCommandHandler>("meta_sim_commands.DEBUG_fast_forward")});
}

} // namespace Brackwen::Sim
