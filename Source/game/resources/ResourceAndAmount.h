#pragma once
// An amount of a resource, to be stored or sent: what a purchase was paid with, what a collection costs.
#include "content/Names.h"
#include "content/ProtoRef.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Proto {
class ProtoResource;
}

namespace Brackwen::Sim::Meta {

struct ResourceAndAmount {
    ProtoRef<Proto::ProtoResource> Resource;
    int32_t Amount = 0;

    JsonObject ToJson() const;
    // Empty if the resource is missing, or isn't in the content.
    static std::optional<ResourceAndAmount> TryFromJson(IProtoResolver& resolver, const JsonValue& json);
    static void Describe(DescriptionOf<ResourceAndAmount>& type);
};

// Something that was paid, by the id of its content, so that it can be given back.
struct SerializedCost {
    int32_t SpendableProtoID = 0;
    int32_t Amount = 0;
    static void Describe(DescriptionOf<SerializedCost>& type);
};

} // namespace Brackwen::Sim::Meta
