#include "simulation/time/TimeCoordinationParameters.h"

#include "core/helpers/UntypedData.h"

namespace Qz::DeferredSim {

TimeCoordinationParameters TimeCoordinationParameters::FromJson(const JsonObject* json, int64_t qzid) {
    TimeCoordinationParameters parameters;
    parameters.QzID = qzid;
    if (!json) return parameters;
    parameters.Offset = {Core::GetAndConvert<int64_t>(*json, "offset", 0)};
    parameters.DebugOffset = TimeSpan::FromSeconds(Core::GetAndConvert<float>(*json, "debug_offset", 0));
    const auto scale = Core::GetAndConvert<std::string>(*json, "scale", "");
    if (!scale.empty() && !Core::Math::FixedPointNumber::TryParse(scale, parameters.Scale))
        throw InvalidOperationException("Invalid scale format: " + scale);
    return parameters;
}

} // namespace Qz::DeferredSim
