#pragma once
// Converts the result of another node. The language has no cast syntax: type checking adds a CastOperator if a node
// doesn't have the expected type.
#include "core/conversion/TypeConversion.h"
#include "expressions/nodes/Expression.h"
#include "serialization/versions/SerializedTypeRef.h"

namespace Qz::Express {

class CastOperator final : public Expression {
public:
    CastOperator() = default;
    static void Describe(DescriptionOf<CastOperator>& type);

    // Returns the expression itself if its type matches, a cast if one is needed, or null if there is no conversion.
    static Ref<Expression> TryCast(const Ref<Expression>& expression, const Type& expectedType);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    void Compute(const Context& context, void* result) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext&, const Type*) override { return RefTo(this); }

private:
    void Bind(Binding& binding) override;

    Ref<Expression> _expression;
    Serialization::SerializedTypeRef _resultTypeRef;
    Core::TypeExtensions::TypeConversion _conversion;
};

} // namespace Qz::Express
