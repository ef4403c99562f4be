#pragma once
// Unary operators: -amount, !isOpen.
#include "expressions/operators/Operand.h"

namespace Qz::Express {

class UnaryOperator : public Expression {
public:
    static void Describe(DescriptionOf<UnaryOperator>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const final;
    void Compute(const Context& context, void* result) const final;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) final;

    struct Operation {
        const Type* operand;
        const Type* result;
        void (*compute)(const Operand& operand, const Context& context, void* result);
    };

protected:
    UnaryOperator(std::string_view symbol, std::span<const Operation> operations, Ref<Expression> expression)
        : _expression(std::move(expression)), _symbol(symbol), _operations(operations) {}

private:
    void Bind(Binding& binding) final;
    bool FindOperation();

    Ref<Expression> _expression;
    const std::string_view _symbol;
    const std::span<const Operation> _operations;
    const Operation* _operation = nullptr;
    Operand _operand;
};

class OperatorNegation final : public UnaryOperator {
public:
    explicit OperatorNegation(Ref<Expression> expression = {});
    static void Describe(DescriptionOf<OperatorNegation>& type);
};

class OperatorLogicalNot final : public UnaryOperator {
public:
    explicit OperatorLogicalNot(Ref<Expression> expression = {});
    static void Describe(DescriptionOf<OperatorLogicalNot>& type);
};

} // namespace Qz::Express
