#include "game/resources/ResourceAndAmount.h"

#include "content/IProtoResolver.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Meta {

QZ_SERIALIZED_RECORD(ResourceAndAmount, Resource, Amount)
QZ_SERIALIZED_RECORD(SerializedCost, SpendableProtoID, Amount)

JsonObject ResourceAndAmount::ToJson() const { return {{"resource_proto", Resource.ProtoID()}, {"amount", Amount}}; }

std::optional<ResourceAndAmount> ResourceAndAmount::TryFromJson(IProtoResolver& resolver, const JsonValue& json) {
    const int64_t* id = json["resource_proto"].TryAs<int64_t>();
    if (!id) return {};
    const int64_t* amount = json["amount"].TryAs<int64_t>();
    const ResourceAndAmount result{resolver.CreateProtoRef<Proto::ProtoResource>(static_cast<int32_t>(*id)),
                                   amount ? static_cast<int32_t>(*amount) : 0};
    return result.Resource ? std::optional(result) : std::nullopt;
}

} // namespace Brackwen::Sim::Meta
