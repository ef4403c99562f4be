#pragma once
// Binary operators. Operation.h defines what they compute.
//
//     Ref<Expression> sum = New<OperatorAdd>(left, right);
#include "expressions/operators/Operand.h"
#include "expressions/operators/Operation.h"

namespace Qz::Express {

class BinaryOperator : public Expression {
public:
    static void Describe(DescriptionOf<BinaryOperator>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const final;
    void Compute(const Context& context, void* result) const final;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) final;

protected:
    BinaryOperator(Operator op, Ref<Expression> left, Ref<Expression> right)
        : _lhExpression(std::move(left)), _rhExpression(std::move(right)), _operator(op) {}

private:
    void Bind(Binding& binding) final;
    bool FindOperation();
    bool FindCoalescedType();

    Ref<Expression> _lhExpression;
    Ref<Expression> _rhExpression;
    const Operator _operator;
    const Operation* _operation = nullptr;
    Operand _left;
    Operand _right;
};

template<Operator O> class BinaryOperatorOf final : public BinaryOperator {
public:
    explicit BinaryOperatorOf(Ref<Expression> left = {}, Ref<Expression> right = {})
        : BinaryOperator(O, std::move(left), std::move(right)) {}
    static void Describe(DescriptionOf<BinaryOperatorOf>& type);
};

using OperatorAdd = BinaryOperatorOf<Operator::Add>;
using OperatorSubtract = BinaryOperatorOf<Operator::Subtract>;
using OperatorMultiply = BinaryOperatorOf<Operator::Multiply>;
using OperatorDivide = BinaryOperatorOf<Operator::Divide>;
using OperatorModulus = BinaryOperatorOf<Operator::Modulus>;
using OperatorEqual = BinaryOperatorOf<Operator::Equal>;
using OperatorNotEqual = BinaryOperatorOf<Operator::NotEqual>;
using OperatorLessThan = BinaryOperatorOf<Operator::LessThan>;
using OperatorLessThanOrEqual = BinaryOperatorOf<Operator::LessThanOrEqual>;
using OperatorGreaterThan = BinaryOperatorOf<Operator::GreaterThan>;
using OperatorGreaterThanOrEqual = BinaryOperatorOf<Operator::GreaterThanOrEqual>;
using OperatorLogicalAnd = BinaryOperatorOf<Operator::LogicalAnd>;
using OperatorLogicalOr = BinaryOperatorOf<Operator::LogicalOr>;
using OperatorNullCoalesce = BinaryOperatorOf<Operator::NullCoalesce>;

} // namespace Qz::Express
