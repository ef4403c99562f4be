#include "expressions/nodes/LiteralExpression.h"

#include "expressions/Conversions.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

std::string Literal::ToString() const {
    Value scratch;
    const ValueView value = EvaluateView({}, scratch);
    return value.IsEmpty() ? "<null>" : value.ToString();
}

void DelayedLiteralExpression::Describe(DescriptionOf<DelayedLiteralExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_valueProvider", &DelayedLiteralExpression::_valueProvider).Mark(SerializedField());
}

ValueView DelayedLiteralExpression::EvaluateView(const Context&, Value& scratch) const {
    scratch = _valueProvider->GetValue();
    if (_resultType && !scratch.IsEmpty() && !IsAssignable(*_resultType, scratch.GetType()))
        RaiseWrongType(scratch.GetType(), *_resultType);
    return scratch;
}

Ref<Expression> DelayedLiteralExpression::CompileOffline(ExpressionCompilationContext& compilation,
                                                         const Type* expectedType) {
    _resultType = _valueProvider ? _valueProvider->ValueType() : nullptr;
    if (_resultType) return CheckResultType(compilation, expectedType);
    compilation.Diagnostics.LogError("{0} literal not valid", ToString());
    return RefTo(this);
}

void DelayedLiteralExpression::Bind(Binding&) { _resultType = _valueProvider->ValueType(); }

std::string DelayedLiteralExpression::ToString() const {
    return "DelayedLiteral: " + (_valueProvider ? TextOf(_valueProvider) : "<null>");
}

} // namespace Qz::Express
