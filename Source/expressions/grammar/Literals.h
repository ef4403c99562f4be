#pragma once
// Creates literals from the source text of numbers, dates and durations, and from enumerators. If the text isn't a
// valid value, reports an error and returns a literal with a default value. MakeNumber throws an OverflowException for
// integers that are too large.
#include "expressions/Diagnostics.h"
#include "expressions/nodes/Expression.h"

namespace Brackwen::Sim::QzExpressCompiler {

Qz::Ref<Qz::Express::Expression> MakeNumber(Qz::Express::Diagnostics& diagnostics, std::string_view text);
Qz::Ref<Qz::Express::Expression> MakeDateTime(Qz::Express::Diagnostics& diagnostics, std::string_view text);
Qz::Ref<Qz::Express::Expression> MakeTimeSpan(Qz::Express::Diagnostics& diagnostics, std::string_view text);
// Creates a literal of an enumeration's underlying integer type. For any other type, reports an error and returns null.
Qz::Ref<Qz::Express::Expression> MakeInteger(Qz::Express::Diagnostics& diagnostics, const Qz::ValueView& value,
                                             const Qz::Type& type);

} // namespace Brackwen::Sim::QzExpressCompiler
