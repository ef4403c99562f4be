#pragma once
// Which telemetry events content means where it stops some, or adds details to them: {"Chat", "*"} are all of a type.
//
// Events themselves have no subtype, so what is meant for a single one finds none.
#include "runtime/types/Equality.h"

#include <string>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

struct TelemetryTypeSubTypePair {
    std::string Type; // the name of a TelemetryType
    std::string Subtype;

    bool operator==(const TelemetryTypeSubTypePair&) const = default;
    int32_t GetHashCode() const;
    static void Describe(DescriptionOf<TelemetryTypeSubTypePair>& type);
};

} // namespace Qz::DeferredSim
