#pragma once
// A resource amount that can be granted in the debug dialog. A single button grants all of these amounts.
//
//     "cheat_resources": {"chips": {"resource": "resources.stamina", "quantity": 1000000}}
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

class ProtoCheatResource final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoCheatResource>& type);

    ProtoRef<ProtoResource> Resource;
    int32_t Quantity = 0;
};

} // namespace Brackwen::Sim::Proto
