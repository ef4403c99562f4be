#pragma once
// `[1, 2, 3]`: an array of the type to which all elements can be converted, or of any values if there is none.
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class ArrayExpression final : public Expression {
public:
    explicit ArrayExpression(Expressions expressions = {}) : _expressions(std::move(expressions)) {}
    static void Describe(DescriptionOf<ArrayExpression>& type);

    ValueView Look(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;
    void DetermineResultType();

    Expressions _expressions;
    std::vector<Ref<Expression>> _elements; // each converted to the type of the array's elements
};

} // namespace Qz::Express
