#pragma once
// Detects wrong end times in the service's documents. An end in seconds instead of milliseconds, for example, would be
// in 1970, and would end an event or offer for good.
//
//     if (IsMistakenEnd({cLogChannel, id, "until"}, end, Now())) continue;             // logs an error
#include "content/Names.h"
#include "runtime/time/DateTime.h"

#include <string_view>

namespace Brackwen::Sim::Meta {

struct EndInDocument {
    std::string_view LogChannel;
    std::string_view ID; // the event or offer that ends
    const char* Key;     // the document has the end under this key
};
bool IsMistakenEnd(const EndInDocument& place, DateTime end, DateTime now);

} // namespace Brackwen::Sim::Meta
