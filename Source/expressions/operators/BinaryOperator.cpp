#include "expressions/operators/BinaryOperator.h"

#include "expressions/Conversions.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

void BinaryOperator::Describe(DescriptionOf<BinaryOperator>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Field("_lhExpression", &BinaryOperator::_lhExpression).Mark(SerializedField());
    type.Field("_rhExpression", &BinaryOperator::_rhExpression).Mark(SerializedField());
}

// Indexed by Operator.
static constexpr const char* cNames[] = {
    "OperatorAdd",
    "OperatorSubtract",
    "OperatorMultiply",
    "OperatorDivide",
    "OperatorModulus",
    "OperatorEqual",
    "OperatorNotEqual",
    "OperatorLessThan",
    "OperatorLessThanOrEqual",
    "OperatorGreaterThan",
    "OperatorGreaterThanOrEqual",
    "OperatorLogicalAnd",
    "OperatorLogicalOr",
    "OperatorNullCoalesce",
};

template<Operator O> void BinaryOperatorOf<O>::Describe(DescriptionOf<BinaryOperatorOf>& type) {
    type.Name(cNames[static_cast<size_t>(O)]).template Base<BinaryOperator>().Mark(SerializedType());
    type.template Constructor<>();
}
template class BinaryOperatorOf<Operator::Add>;
template class BinaryOperatorOf<Operator::Subtract>;
template class BinaryOperatorOf<Operator::Multiply>;
template class BinaryOperatorOf<Operator::Divide>;
template class BinaryOperatorOf<Operator::Modulus>;
template class BinaryOperatorOf<Operator::Equal>;
template class BinaryOperatorOf<Operator::NotEqual>;
template class BinaryOperatorOf<Operator::LessThan>;
template class BinaryOperatorOf<Operator::LessThanOrEqual>;
template class BinaryOperatorOf<Operator::GreaterThan>;
template class BinaryOperatorOf<Operator::GreaterThanOrEqual>;
template class BinaryOperatorOf<Operator::LogicalAnd>;
template class BinaryOperatorOf<Operator::LogicalOr>;
template class BinaryOperatorOf<Operator::NullCoalesce>;

Ref<Expression> BinaryOperator::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    CompileChild(_lhExpression, compilation);
    CompileChild(_rhExpression, compilation);
    if (compilation.Diagnostics.HasErrors()) return RefTo(this);
    if (FindOperation()) return CheckResultType(compilation, expectedType);
    compilation.Diagnostics.LogError("Operator '{0}' can't be applied to operands of type '{1}' and '{2}'",
                                     SymbolOf(_operator), _lhExpression->ResultType()->Name(),
                                     _rhExpression->ResultType()->Name());
    return RefTo(this);
}

void BinaryOperator::Bind(Binding& binding) {
    _lhExpression->CompileRuntime(binding);
    _rhExpression->CompileRuntime(binding);
    FindOperation();
}

bool BinaryOperator::FindOperation() {
    _operation = nullptr;
    _resultType = nullptr;
    const Type* left = _lhExpression->ResultType();
    const Type* right = _rhExpression->ResultType();
    if (!left || !right) return false;
    if (_operator == Operator::NullCoalesce) return FindCoalescedType();

    const bool isEquality = _operator == Operator::Equal || _operator == Operator::NotEqual;
    const Operation* operation = isEquality && (_lhExpression->IsOptional() || _rhExpression->IsOptional())
                                     ? FindEquality(_operator)
                                     : Express::FindOperation(_operator, *left, *right);
    // An object that represents a number, such as a player's stat, is converted to that number, even if the operation
    // accepts any object.
    const auto trySet = [](Operand& operand, const Ref<Expression>& node, const Type& type) {
        return operand.TrySetNode(node, &type == &TypeOf<Object>() ? OperableType(*node->ResultType()) : type);
    };
    if (!operation || !trySet(_left, _lhExpression, *operation->left) ||
        !trySet(_right, _rhExpression, *operation->right))
        return false;
    _operation = operation;
    _resultType = operation->result;
    return true;
}

bool BinaryOperator::FindCoalescedType() {
    const Type& left = *_lhExpression->ResultType();
    const Type& right = *_rhExpression->ResultType();
    if (!IsClassType(left) || !IsClassType(right)) return false;
    _resultType = IsAssignable(left, right) ? &left : IsAssignable(right, left) ? &right : nullptr;
    return _resultType != nullptr;
}

void BinaryOperator::Compute(const Context& context, void* result) const {
    if (!_operation || !_operation->compute) return Expression::Compute(context, result);
    _operation->compute(_left, _right, context, result);
}

ValueView BinaryOperator::EvaluateView(const Context& context, Value& scratch) const {
    if (!_resultType) RaiseUnbound(context, {_lhExpression.Get(), _rhExpression.Get()});
    if (!_operation) {
        const ValueView left = _lhExpression->EvaluateView(context, scratch);
        return left.IsEmpty() ? _rhExpression->EvaluateView(context, scratch) : left;
    }
    if (_operation->compute) {
        alignas(8) std::byte result[24];
        _operation->compute(_left, _right, context, result);
        scratch = Value(ValueView(*_resultType, result));
        return scratch;
    }
    Value leftScratch, rightScratch;
    ValueView left = _left.Node()->EvaluateView(context, leftScratch);
    if (!_right.Node()->IsLiteral() && !left.IsEmpty()) { // evaluating the right side may change or destroy `left`
        leftScratch = Value(left);
        left = leftScratch;
    }
    scratch = _operation->combine(left, _right.Node()->EvaluateView(context, rightScratch));
    return scratch;
}

} // namespace Qz::Express
