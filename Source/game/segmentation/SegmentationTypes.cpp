#include "game/segmentation/SegmentationTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/segmentation/SegmentationManager.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterSegmentationTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoSegmentAttribute>(), &TypeOf<ProtoSegmentationField>(),
                                    &TypeOf<ProtoSegmentationOffer>(), &TypeOf<ProtoSegmentationTactic>()});
    SimCommandHandlers::Register({&TypeOf<EvaluateSegmentationTreesCmd>(), &TypeOf<SendUserAttributeCmd>()});
}

} // namespace Brackwen::Sim
