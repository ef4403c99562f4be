#pragma once
// A prize draw that the player can see and pull.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoGacha final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoGacha>& type);
};

} // namespace Brackwen::Sim::Proto
