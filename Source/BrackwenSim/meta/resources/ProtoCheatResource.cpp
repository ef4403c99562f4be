/*
 * Describes content that pairs a resource with a quantity; neither key is required, so a missing
 * one keeps its constructed value.
 */
#include "BrackwenSim/meta/resources/ProtoCheatResource.h"

#include "BrackwenSim/meta/resources/ProtoResource.h"
#include "QzDeferredSim/content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoCheatResource::Describe(DescriptionOf<ProtoCheatResource>& type) {
    ProtoDescription b(type);
    b.Category("cheat_resources");
    KEY(Resource, "resource");
    KEY(Quantity, "quantity");
}

} // namespace Brackwen::Sim::Proto
