#pragma once
// An array, such as `[1, 2, 3]`. All elements are converted to a common type. If there is no such type, the result is
// an array of Values.
#include "core/conversion/TypeConversion.h"
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class ArrayExpression final : public Expression {
public:
    explicit ArrayExpression(Expressions expressions = {}) : _expressions(std::move(expressions)) {}
    static void Describe(DescriptionOf<ArrayExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

    // The type to which all elements are converted. If no array type is registered for it, the result is an array of
    // Values.
    const Type& ElementType() const noexcept { return *_elementType; }

private:
    void Bind(Binding& binding) override;
    void DetermineResultType();

    Expressions _expressions;
    const Type* _elementType = &TypeOf<Object>();
    std::vector<Core::TypeExtensions::TypeConversion> _conversions; // one for each element, to `_elementType`
};

} // namespace Qz::Express
