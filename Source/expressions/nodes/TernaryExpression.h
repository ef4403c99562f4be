#pragma once
// A conditional, such as `isOpen ? price : 0`. Only the chosen branch is evaluated. Its result is converted to the
// common type of both branches.
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class TernaryExpression final : public Expression {
public:
    TernaryExpression() = default;
    TernaryExpression(Ref<Expression> conditional, Ref<Expression> trueExpression, Ref<Expression> falseExpression)
        : _conditional(std::move(conditional)), _trueBranch(std::move(trueExpression)),
          _falseBranch(std::move(falseExpression)) {}
    static void Describe(DescriptionOf<TernaryExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    void Compute(const Context& context, void* result) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;
    void FindCommonType();
    const Expression& ChooseBranch(const Context& context) const;

    Ref<Expression> _conditional;
    Ref<Expression> _trueBranch;
    Ref<Expression> _falseBranch;
    Ref<Expression> _trueResult; // the branches, converted to their common type
    Ref<Expression> _falseResult;
};

} // namespace Qz::Express
