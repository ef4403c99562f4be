#include "screens/ui/actions/ActionParams.h"

#include "content/ProtoObject.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client {

std::string SpawnPowerupParam::ToString() const {
    const auto* proto = dynamic_cast<const ProtoIdentifiable*>(Powerup.AsObject());
    return Format("CardIndex {0} :: Number {1} :: Powerup {2} :: OrderIndex :: {3}", CardIndex, Number,
                  proto ? proto->ProtoPath() : std::string(), OrderIndex);
}

} // namespace Brackwen::Client
