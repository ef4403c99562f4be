#pragma once
// Identifies telemetry events in stored data: {"Chat", "*"} matches all events of the type. Events themselves have no
// subtype, so a pair with any other subtype matches nothing. No program uses this header yet.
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
