#include "simulation/telemetry/TelemetryTypeSubTypePair.h"

#include "core/hashing/FNVHasher.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

QZ_SERIALIZED_RECORD(TelemetryTypeSubTypePair, Type, Subtype)

int32_t TelemetryTypeSubTypePair::GetHashCode() const { return Core::Hashing::HashingUtils::Combine(Type, Subtype); }

} // namespace Qz::DeferredSim
