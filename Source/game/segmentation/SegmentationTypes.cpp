#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/segmentation/SegmentationManager.h"
#include "runtime/types/Types.h"
#include "serialization/versions/TypeRegistry.h"

namespace Brackwen::Sim {

void RegisterSegmentationTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoSegmentAttribute>(), &TypeOf<ProtoSegmentationField>(),
                                    &TypeOf<ProtoSegmentationOffer>(), &TypeOf<ProtoSegmentationTactic>()});
    SimCommandHandlers::Register({&TypeOf<EvaluateSegmentationTreesCmd>(), &TypeOf<SendUserAttributeCmd>()});
    // No field has this type, but clients may send it as a command's Value, so the server must know the type.
    Serialization::TypeRegistry::Announce(TypeOf<Dictionary<std::string, Value>>());
}

} // namespace Brackwen::Sim
