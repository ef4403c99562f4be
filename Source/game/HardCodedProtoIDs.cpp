#include "game/HardCodedProtoIDs.h"

#include "game/HardCodedStrings.h"

namespace Brackwen::Sim::Proto::HardCodedProtoIDs {

int32_t Resources::FromName(const std::string& name) {
    if (name == "chips") return Chips;
    if (name == "diamonds") return Diamonds;
    return ProtoIDGen::FromPath("resources." + name);
}

} // namespace Brackwen::Sim::Proto::HardCodedProtoIDs
