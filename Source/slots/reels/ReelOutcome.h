#pragma once
// The place where a reel stops: indexes into the list of symbol names, from top to bottom. -1 stands for the next
// symbol of its strip.
#include "slots/Names.h"

namespace ZodaDerira2 {

struct ReelOutcome {
    std::vector<int32_t> rows;
    std::vector<int32_t> before, after; // above and below the window
};

} // namespace ZodaDerira2
