#pragma once
// An amount of a resource that the debug dialog can grant. One button grants all of these amounts together.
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
