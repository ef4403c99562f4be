#include "game/time/MistakenEnd.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Sim::Meta {

bool IsMistakenEnd(const EndInDocument& place, DateTime end, DateTime now) {
    static constexpr TimeSpan cTooLongAgo = TimeSpan::FromDays(3650);
    if (now - end < cTooLongAgo) return false;
    QzLogger::LogError(place.LogChannel, "Left out '{0}': its '{1}' is {2}, but has to be in milliseconds since 1970",
                       place.ID, place.Key, end);
    return true;
}

} // namespace Brackwen::Sim::Meta
