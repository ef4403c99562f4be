#include "simulation/persistency/DefaultArchiver.h"

#include "simulation/persistency/PersistencyRef.h"

namespace Qz::DeferredSim {

using Serialization::SerializationContext;
using Serialization::TypeHandler;

std::unique_ptr<SerializationContext> Archiver::CreateContext(IPersistencyStore& persistencyStore) const {
    Ref<TypeHandler::Cache> cache = CreateNewCache();
    TryRegisterHandlers(*cache, persistencyStore);
    return std::make_unique<SerializationContext>(std::move(cache));
}

Ref<TypeHandler::Cache> Archiver::CreateNewCache() const { return TypeHandler::Cache::Global()->CreateCache(); }

} // namespace Qz::DeferredSim
