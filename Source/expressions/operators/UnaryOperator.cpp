#include "expressions/operators/UnaryOperator.h"

#include "core/numbers/FixedPointNumber.h"
#include "expressions/operators/Operation.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/time/TimeSpan.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

namespace {

template<class F, class T> void ComputeOperation(const Operand& operand, const Context& context, void* result) {
    const auto computed = F()(operand.Get<T>(context));
    std::memcpy(result, &computed, sizeof computed);
}
template<class F, class T> constexpr UnaryOperator::Operation MakeOperation() {
    return {&TypeOf<T>(), &TypeOf<std::invoke_result_t<F, T>>(), &ComputeOperation<F, T>};
}

struct Negative {
    template<class T> auto operator()(const T& value) const {
        if constexpr (std::same_as<T, uint32_t>)
            return -static_cast<int64_t>(value);
        else
            return -value; // 8-bit and 16-bit integers become an int32_t
    }
};

constexpr UnaryOperator::Operation cNegations[] = {
    MakeOperation<Negative, uint8_t>(),
    MakeOperation<Negative, int8_t>(),
    MakeOperation<Negative, char16_t>(),
    MakeOperation<Negative, int16_t>(),
    MakeOperation<Negative, uint16_t>(),
    MakeOperation<Negative, int32_t>(),
    MakeOperation<Negative, uint32_t>(),
    MakeOperation<Negative, int64_t>(),
    MakeOperation<Negative, float>(),
    MakeOperation<Negative, double>(),
    MakeOperation<Negative, Decimal>(),
    MakeOperation<Negative, TimeSpan>(),
    MakeOperation<Negative, Core::Math::FixedPointNumber>(),
};
constexpr UnaryOperator::Operation cNot[] = {MakeOperation<std::logical_not<>, bool>()};

} // namespace

void UnaryOperator::Describe(DescriptionOf<UnaryOperator>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Field("_expression", &UnaryOperator::_expression).Mark(SerializedField());
}

OperatorNegation::OperatorNegation(Ref<Expression> expression)
    : UnaryOperator("-", cNegations, std::move(expression)) {}
void OperatorNegation::Describe(DescriptionOf<OperatorNegation>& type) {
    type.Base<UnaryOperator>().Mark(SerializedType());
    type.Constructor<>();
}

OperatorLogicalNot::OperatorLogicalNot(Ref<Expression> expression) : UnaryOperator("!", cNot, std::move(expression)) {}
void OperatorLogicalNot::Describe(DescriptionOf<OperatorLogicalNot>& type) {
    type.Base<UnaryOperator>().Mark(SerializedType());
    type.Constructor<>();
}

Ref<Expression> UnaryOperator::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    CompileChild(_expression, compilation);
    if (compilation.Diagnostics.HasErrors()) return RefTo(this);
    if (FindOperation()) return CheckResultType(compilation, expectedType);
    compilation.Diagnostics.LogError("Operator '{0}' can't be applied to operand of type '{1}'", _symbol,
                                     _expression->ResultType()->Name());
    return RefTo(this);
}

void UnaryOperator::Bind(Binding& binding) {
    _expression->CompileRuntime(binding);
    FindOperation();
}

bool UnaryOperator::FindOperation() {
    _operation = nullptr;
    _resultType = nullptr;
    if (!_expression->ResultType()) return false;
    const Type& type = OperableType(*_expression->ResultType());
    for (const Operation& operation : _operations)
        if (operation.operand == &type && _operand.TrySetNode(_expression, type)) {
            _operation = &operation;
            _resultType = operation.result;
        }
    return _operation != nullptr;
}

void UnaryOperator::Compute(const Context& context, void* result) const {
    if (!_operation) RaiseUnbound(context, {_expression.Get()});
    _operation->compute(_operand, context, result);
}

ValueView UnaryOperator::EvaluateView(const Context& context, Value& scratch) const {
    alignas(8) std::byte result[24];
    Compute(context, result);
    scratch = Value(ValueView(*_resultType, result));
    return scratch;
}

} // namespace Qz::Express
