#include "slots/scripts/NumberFormatter.h"

#include "slots/scene/NumberTexts.h"
#include "slots/scripts/Userdata.h"

namespace ZodaDerira2 {

using Formatter = LuaNumberFormatter;

static void Describe(DescriptionOf<Formatter::FORMATTING>& type) {
    using Self = Formatter::FORMATTING;
    QZ_ENUMERATORS(COMMAS_ONLY, SHORT, SHORT_TWO_ZEROS, SPACE_IN_BETWEEN, LONG_NO_COMMAS)
}
static void Describe(DescriptionOf<Formatter::FORMATTING_SYMBOL>& type) {
    using Self = Formatter::FORMATTING_SYMBOL;
    QZ_ENUMERATORS(None, K, M, B, T)
}
static void Describe(DescriptionOf<Formatter::FORMATTING_ROUNDING>& type) {
    using Self = Formatter::FORMATTING_ROUNDING;
    QZ_ENUMERATORS(ROUND, CEIL, FLOOR)
}

// `options` is a FORMATTING value or a sum of several.
static std::string FormatAmount(Decimal number, int32_t options, int32_t decimals, const Value&) {
    const auto form = static_cast<Formatter::FORMATTING>(options);
    if (form == Formatter::FORMATTING::LONG_NO_COMMAS) return TextOf(number);
    return FormatNumberToCharacters(number, form == Formatter::FORMATTING::COMMAS_ONLY ? -1 : decimals);
}

void Formatter::Describe(DescriptionOf<Formatter>& type) {
    type.Property("FORMATTING", [] { return TypeHandle{&TypeOf<FORMATTING>()}; });
    type.Property("FORMATTING_SYMBOL", [] { return TypeHandle{&TypeOf<FORMATTING_SYMBOL>()}; });
    type.Property("FORMATTING_ROUNDING", [] { return TypeHandle{&TypeOf<FORMATTING_ROUNDING>()}; });
    type.Method("FormatToSymbol", [](Decimal number, const Value&) { return FormatNumberToCharacters(number, 4); },
                {"number", "symbol"});
    type.Method("FormatNumber", &FormatAmount, {"number", "options", "decimals", "rounding"}).Defaults({0, nullptr});
    type.Method("FormatNumber", [](int64_t number, const Value&) { return static_cast<int32_t>(number); },
                {"number", "buffer"});
}

} // namespace ZodaDerira2
