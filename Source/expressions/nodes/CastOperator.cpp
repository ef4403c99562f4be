#include "expressions/nodes/CastOperator.h"

#include "expressions/Conversions.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

void CastOperator::Describe(DescriptionOf<CastOperator>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_expression", &CastOperator::_expression).Mark(SerializedField());
    type.Field("_resultTypeRef", &CastOperator::_resultTypeRef).Mark(SerializedField());
}

Ref<Expression> CastOperator::TryCast(const Ref<Expression>& expression, const Type& expectedType) {
    const Type* type = expression ? expression->ResultType() : nullptr;
    if (!type) return {};
    if (IsAssignable(expectedType, *type)) return expression;
    const auto conversion = FindCast(*type, expectedType);
    if (!conversion.source) return {};

    Ref<CastOperator> cast = New<CastOperator>();
    cast->_expression = expression;
    cast->_resultTypeRef = &expectedType;
    cast->_resultType = &expectedType;
    cast->_conversion = conversion;
    return cast;
}

void CastOperator::Bind(Binding& binding) {
    _expression->CompileRuntime(binding);
    _resultType = _resultTypeRef.GetType();
    const Type* type = _expression->ResultType();
    _conversion = type && _resultType ? FindCast(*type, *_resultType) : Core::TypeExtensions::TypeConversion();
}

ValueView CastOperator::EvaluateView(const Context& context, Value& scratch) const {
    if (!_conversion.source) RaiseUnbound(context, {_expression.Get()});
    const ValueView value = _expression->EvaluateView(context, scratch);
    if (!_conversion.number && !_conversion.conversionOperator) return value; // the type already matches
    scratch = _conversion.Convert(value);
    return scratch;
}

void CastOperator::Compute(const Context& context, void* result) const {
    if (!_conversion.number || _conversion.conversionOperator || _conversion.components != 1)
        return Expression::Compute(context, result);
    alignas(16) std::byte number[16];
    _expression->Compute(context, number);
    _conversion.number->convert(number, result);
}

} // namespace Qz::Express
