#pragma once
// The symbols on which a reel stops, from top to bottom, as indexes into the list of symbol names. -1 stands for the
// next symbol of the reel's strip.
#include "slots/Names.h"

namespace ZodaDerira2 {

struct ReelOutcome {
    std::vector<int32_t> rows;
    std::vector<int32_t> before, after; // above and below the window
};

} // namespace ZodaDerira2
