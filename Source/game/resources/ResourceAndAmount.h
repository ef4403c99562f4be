#pragma once
// A serializable amount of a resource, such as the price of a purchase or the cost of a sticker collection.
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
    // Returns nullopt if the resource is missing or isn't in the content.
    static std::optional<ResourceAndAmount> TryFromJson(IProtoResolver& resolver, const JsonValue& json);
    static void Describe(DescriptionOf<ResourceAndAmount>& type);
};

// A paid amount that may be refunded to the player. The resource is identified by its id.
struct SerializedCost {
    int32_t SpendableProtoID = 0;
    int32_t Amount = 0;
    static void Describe(DescriptionOf<SerializedCost>& type);
};

} // namespace Brackwen::Sim::Meta
