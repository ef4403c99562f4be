#include "expressions/nodes/ContextExpressions.h"

#include "expressions/members/InspectionTableRegistry.h"
#include "runtime/types/Describe.h"

namespace Qz::Express {

void ContextExpression::Describe(DescriptionOf<ContextExpression>& type) {
    type.Base<Expression>();
    type.Constructor<>();
}

Ref<Expression> ContextExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    _resultType = &compilation.ContextType;
    return Checked(compilation, expectedType);
}

void GlobalContextExpression::Describe(DescriptionOf<GlobalContextExpression>& type) {
    type.Base<ContextExpression>();
    type.Constructor<>();
}

void GlobalContextExpression::Bind(Binding& binding) {
    if (!_instance.IsEmpty()) return;
    _resultType = _type;
    if (_type) _instance = binding.Registry.CreateContextInstance(*_type);
}

void StaticContextExpression::Describe(DescriptionOf<StaticContextExpression>& type) {
    type.Base<Expression>();
    type.Constructor<>();
}

} // namespace Qz::Express
