#pragma once
// Detects wrong end times in the service's documents. For example, an end in seconds instead of milliseconds would be
// in 1970, and would end an event or offer for good.
//
//     if (IsMistakenEnd({cLogChannel, id, "until"}, end, Now())) continue;             // logs an error
#include "content/Names.h"
#include "runtime/time/DateTime.h"

#include <string_view>

namespace Brackwen::Sim::Meta {

struct EndInDocument {
    std::string_view LogChannel;
    std::string_view ID; // id of the event or offer
    const char* Key;     // key of the end time in the document
};
bool IsMistakenEnd(const EndInDocument& place, DateTime end, DateTime now);

} // namespace Brackwen::Sim::Meta
