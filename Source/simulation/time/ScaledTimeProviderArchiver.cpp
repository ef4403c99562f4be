#include "simulation/time/ScaledTimeProviderArchiver.h"

namespace Qz::DeferredSim {

Ref<Serialization::TypeHandler::Cache> ScaledTimeProviderArchiver::CreateNewCache() const {
    auto cache = DefaultArchiver::CreateNewCache();
    cache->GetHandler(TypeOf<ScaledTimeProvider>()).hooks.create =
        [&clock = _clock, transform = OffsetTransform](const Type&) -> Ref<Object> {
        auto provider = New<ScaledTimeProvider>(clock);
        provider->SetOffsetTransform(transform);
        return provider;
    };
    return cache;
}

} // namespace Qz::DeferredSim
