#include "expressions/Compiler.h"

#include "expressions/members/InspectionTableRegistry.h"

namespace Qz::Express {

Compiler::Compiler(Ref<SyntaxParser> parser, Ref<InspectionTableRegistry> inspectionRegistry)
    : _parser(std::move(parser)), _inspectionRegistry(std::move(inspectionRegistry)) {}

void Compiler::Compile(ICompiledExpression& expression) {
    if (_diagnostics.HasErrors()) return;
    ExpressionCompilationContext context{_diagnostics, *_inspectionRegistry, expression.ContextType()};
    expression.Compile(context);
    // Binds the expression immediately, because expressions in a patch are used without being stored and loaded first.
    if (!_diagnostics.HasErrors()) expression.PostDeserializeRoot(*_inspectionRegistry);
}

} // namespace Qz::Express
