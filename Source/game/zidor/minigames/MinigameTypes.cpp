#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsGame_BrisvaneChips.h"
#include "game/zidor/minigames/SlotsGame_BrisvaneDiamonds.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterMinigameTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoMinigame>(), &TypeOf<ProtoSlotsGame_BrisvaneChips>(),
                                    &TypeOf<ProtoSlotsGame_BrisvaneDiamonds>()});
    // These objects are stored in fields of their base class, SlotsGame, so deserialization finds their types by name.
    Types::Register("BrackwenSim",
                    {&TypeOf<Meta::SlotsGame_BrisvaneChips>(), &TypeOf<Meta::SlotsGame_BrisvaneDiamonds>()});
    SimCommandHandlers::Register({&TypeOf<PlaySlotsMinigameCmd>(), &TypeOf<SeenSlotUnlockCmd>(),
                                  &TypeOf<SetSlotsBetLevelCmd>(), &TypeOf<StartSlotMachineCmd>()});
}

} // namespace Brackwen::Sim
