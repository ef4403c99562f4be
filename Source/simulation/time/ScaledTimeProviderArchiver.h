#pragma once
// This archiver reads the time provider's document. The provider that it creates uses the archiver's clock.
//
//     auto archiver = New<ScaledTimeProviderArchiver>(clock);
//     archiver->OffsetTransform = [](int64_t offset) { return offset; };       // on the client, whose clock needs it
//     registry->Register<ScaledTimeProvider>(archiver);
#include "simulation/persistency/DefaultArchiver.h"
#include "simulation/time/ScaledTimeProvider.h"

namespace Qz::DeferredSim {

class ScaledTimeProviderArchiver final : public DefaultArchiver<ScaledTimeProvider> {
public:
    explicit ScaledTimeProviderArchiver(const IClock& clock) : _clock(clock) {} // the clock must outlive all providers

    ScaledTimeProvider::Transform OffsetTransform;

protected:
    Ref<Serialization::TypeHandler::Cache> CreateNewCache() const override;

private:
    const IClock& _clock;
};

} // namespace Qz::DeferredSim
