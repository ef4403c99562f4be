#pragma once
// These functions make literals from the texts of numbers, dates and durations, and from enumerators. If a text can't
// be read, that is reported, and the literal has a value nevertheless.
#include "expressions/Diagnostics.h"
#include "expressions/nodes/Expression.h"

namespace Brackwen::Sim::QzExpressCompiler {

Qz::Ref<Qz::Express::Expression> MakeNumber(Qz::Express::Diagnostics& diagnostics, std::string_view text);
Qz::Ref<Qz::Express::Expression> MakeDateTime(Qz::Express::Diagnostics& diagnostics, std::string_view text);
Qz::Ref<Qz::Express::Expression> MakeTimeSpan(Qz::Express::Diagnostics& diagnostics, std::string_view text);
// Makes a literal of the underlying integer type of an enumeration. For an unusual type it returns null, and reports an
// error.
Qz::Ref<Qz::Express::Expression> MakeInteger(Qz::Express::Diagnostics& diagnostics, const Qz::ValueView& value,
                                             const Qz::Type& type);

} // namespace Brackwen::Sim::QzExpressCompiler
