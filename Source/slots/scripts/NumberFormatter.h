#pragma once
// The scripts' global `NumberFormatter`, for formatting and shortening amounts.
//
//     NumberFormatter.FormatNumber(1500, NumberFormatter.FORMATTING.SHORT, 4)           -- "1.5K"
//     NumberFormatter.FormatNumber(1500, NumberFormatter.FORMATTING.COMMAS_ONLY, 0)     -- "1,500"
//     NumberFormatter.FormatNumber(1500, {})                                            -- 1500, as a number
#include "slots/Names.h"

namespace ZodaDerira2 {

struct LuaNumberFormatter {
    static void Describe(DescriptionOf<LuaNumberFormatter>& type);

    enum class FORMATTING : int32_t {
        COMMAS_ONLY = 1,
        SHORT = 2,
        SHORT_TWO_ZEROS = 4,
        SPACE_IN_BETWEEN = 8,
        LONG_NO_COMMAS = 16
    };
    enum class FORMATTING_SYMBOL : int32_t { None, K, M, B, T };
    enum class FORMATTING_ROUNDING : int32_t { ROUND, CEIL, FLOOR }; // has no effect: amounts are always truncated
};

} // namespace ZodaDerira2
