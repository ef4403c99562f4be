#include "expressions/nodes/ContextExpressions.h"

#include "expressions/members/InspectionTableRegistry.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

void ContextExpression::Describe(DescriptionOf<ContextExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
}

Ref<Expression> ContextExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    _resultType = &compilation.ContextType;
    return CheckResultType(compilation, expectedType);
}

void GlobalContextExpression::Describe(DescriptionOf<GlobalContextExpression>& type) {
    type.Base<ContextExpression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_typeRef", &GlobalContextExpression::_typeRef).Mark(SerializedField());
}

void GlobalContextExpression::Bind(Binding& binding) {
    if (!_instance.IsEmpty()) return;
    _resultType = _typeRef.GetType();
    if (_resultType) _instance = binding.Registry.CreateContextInstance(*_resultType);
}

void StaticContextExpression::Describe(DescriptionOf<StaticContextExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_typeRef", &StaticContextExpression::_typeRef).Mark(SerializedField());
}

} // namespace Qz::Express
