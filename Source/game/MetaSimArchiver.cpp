#include "game/MetaSimArchiver.h"

#include "content/IProtoResolver.h"

namespace Brackwen::Sim::Meta {

Ref<Serialization::TypeHandler::Cache> MetaSimArchiver::CreateNewCache() const {
    auto cache = DefaultArchiver::CreateNewCache();
    TryRegisterLoad(*cache, _protoResolver);
    cache->GetHandler(TypeOf<MetaSimulation>()).hooks.create = [make = _make](const Type&) -> Ref<Object> {
        return make();
    };
    return cache;
}

} // namespace Brackwen::Sim::Meta
