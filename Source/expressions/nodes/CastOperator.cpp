#include "expressions/nodes/CastOperator.h"

#include "expressions/Conversions.h"
#include "runtime/types/Describe.h"

namespace Qz::Express {

void CastOperator::Describe(DescriptionOf<CastOperator>& type) {
    type.Base<Expression>();
    type.Constructor<>();
    type.Field("_expression", &CastOperator::_expression);
}

Ref<Expression> CastOperator::TryCast(const Ref<Expression>& expression, const Type& expectedType) {
    const Type* type = expression ? expression->ResultType() : nullptr;
    if (!type) return {};
    if (IsAssignable(expectedType, *type)) return expression;
    const auto conversion = FindCast(*type, expectedType);
    if (!conversion.source) return {};

    Ref<CastOperator> cast = New<CastOperator>();
    cast->_expression = expression;
    cast->_target = &expectedType;
    cast->_resultType = &expectedType;
    cast->_conversion = conversion;
    return cast;
}

void CastOperator::Bind(Binding& binding) {
    _expression->CompileRuntime(binding);
    _resultType = _target;
    const Type* type = _expression->ResultType();
    _conversion = type && _target ? FindCast(*type, *_target) : Core::TypeExtensions::TypeConversion();
}

ValueView CastOperator::Look(const ValueView& context, Value& room) const {
    if (!_conversion.source) RaiseUnbound(context, {_expression.Get()});
    const ValueView value = _expression->Look(context, room);
    if (!_conversion.number && !_conversion.conversionOperator) return value; // it fits after all
    room = _conversion.Convert(value);
    return room;
}

void CastOperator::Compute(const ValueView& context, void* result) const {
    if (!_conversion.number || _conversion.conversionOperator || _conversion.components != 1)
        return Expression::Compute(context, result);
    alignas(16) std::byte number[16];
    _expression->Compute(context, number);
    _conversion.number->convert(number, result);
}

} // namespace Qz::Express
