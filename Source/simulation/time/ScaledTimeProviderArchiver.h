#pragma once
// Reads the document of the ScaledTimeProvider. The created provider uses the archiver's clock.
//
//     auto archiver = New<ScaledTimeProviderArchiver>(clock);
//     archiver->OffsetTransform = [](int64_t offset) { return offset; };       // corrects the client's clock
//     registry->Register<ScaledTimeProvider>(archiver);
#include "simulation/persistency/DefaultArchiver.h"
#include "simulation/time/ScaledTimeProvider.h"

namespace Qz::DeferredSim {

class ScaledTimeProviderArchiver final : public DefaultArchiver<ScaledTimeProvider> {
public:
    explicit ScaledTimeProviderArchiver(const IClock& clock) : _clock(clock) {} // `clock` must outlive all providers

    ScaledTimeProvider::Transform OffsetTransform;

protected:
    Ref<Serialization::TypeHandler::Cache> CreateNewCache() const override;

private:
    const IClock& _clock;
};

} // namespace Qz::DeferredSim
