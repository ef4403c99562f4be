#include "game/resources/ProtoCheatResource.h"

#include "content/ProtoDescription.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

void ProtoCheatResource::Describe(DescriptionOf<ProtoCheatResource>& type) {
    ProtoDescription b(type);
    b.Category("cheat_resources");
    QZ_KEY(Resource, "resource");
    QZ_KEY(Quantity, "quantity");
}

} // namespace Brackwen::Sim::Proto
