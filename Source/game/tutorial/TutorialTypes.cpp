#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/tutorial/IFTUEManager.h"
#include "game/tutorial/TutorialCommands.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterTutorialTypes() {
    using namespace Proto;
    Types::Register("BrackwenSim",
                    {&TypeOf<FTUEContext>(), &TypeOf<ProtoFTUE>(), &TypeOf<ProtoFTUESequence>(),
                     &TypeOf<ProtoFTUEStep>(), &TypeOf<ProtoFTUETalkingHead>(), &TypeOf<ProtoFTUETalkingHeadList>()});
    for (const auto& [name, effect] : ProtoFTUEEffect::Kinds()) Types::Register("BrackwenSim", {effect});
    SimCommandHandlers::Register({&TypeOf<DEBUG_DisableFTUECmd>(), &TypeOf<EndAllFTUEStepsCmd>(),
                                  &TypeOf<EndFTUEStepCmd>(), &TypeOf<FTUECompleteAdventurePointCmd>(),
                                  &TypeOf<FTUEGrantLootCmd>(), &TypeOf<FTUEUnlockAdventurePointCmd>(),
                                  &TypeOf<StartFTUEStepCmd>()});
}

} // namespace Brackwen::Sim
