#pragma once
// Finds slips in the times of the service's documents. An end in seconds, for example, is in 1970, and would end for
// good what it belongs to.
//
//     if (IsMistakenEnd({cLogChannel, id, "until"}, end, Now())) continue;             // logs an error
#include "content/Names.h"
#include "runtime/time/DateTime.h"

#include <string_view>

namespace Brackwen::Sim::Meta {

struct EndInDocument {
    std::string_view LogChannel;
    std::string_view ID; // what ends then
    const char* Key;     // the document has the end under this key
};
bool IsMistakenEnd(const EndInDocument& place, DateTime end, DateTime now);

} // namespace Brackwen::Sim::Meta
