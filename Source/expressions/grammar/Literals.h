#pragma once
// The values of literals that are more than a name or a number in one type. What can't be read is reported, and has a
// value all the same.
#include "expressions/Diagnostics.h"
#include "expressions/nodes/Expression.h"

namespace Brackwen::Sim::QzExpressCompiler {

Qz::Ref<Qz::Express::Expression> MakeNumber(Qz::Express::Diagnostics& diagnostics, std::string_view text);
Qz::Ref<Qz::Express::Expression> MakeDateTime(Qz::Express::Diagnostics& diagnostics, std::string_view text);
Qz::Ref<Qz::Express::Expression> MakeTimeSpan(Qz::Express::Diagnostics& diagnostics, std::string_view text);
// Makes a literal of the integer type that an enumeration is made of. For an unusual type it gives none, and reports an
// error.
Qz::Ref<Qz::Express::Expression> MakeInteger(Qz::Express::Diagnostics& diagnostics, const Qz::ValueView& value,
                                             const Qz::Type& type);

} // namespace Brackwen::Sim::QzExpressCompiler
