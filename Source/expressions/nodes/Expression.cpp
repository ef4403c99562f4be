#include "expressions/nodes/Expression.h"

#include "expressions/nodes/CastOperator.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

Context Context::As(const Type& type) const {
    Context seen(*this);
    if (!IsEmpty()) seen._self = PointerAs(type, *this);
    seen._seenAs = &type;
    return seen;
}

void Expression::Describe(DescriptionOf<Expression>& type) { type.Mark(SerializedType()); }

Value Expression::Evaluate(const Context& context) const {
    Value scratch;
    const ValueView result = EvaluateView(context, scratch);
    // `result` may be a field of `scratch`. A record and its first field have the same address, so the types are
    // compared, too.
    const bool isWholeScratch = !result.IsEmpty() && !scratch.IsEmpty() &&
                                ValueView(scratch).Address() == result.Address() &&
                                &scratch.GetType() == &result.GetType();
    return isWholeScratch ? std::move(scratch) : Value(result);
}

void Expression::Compute(const Context& context, void* result) const {
    Value scratch;
    const ValueView found = EvaluateView(context, scratch);
    const Type& type = found.GetType();
    if (&type != _resultType) RaiseWrongType(type, _resultType ? *_resultType : type);
    std::memcpy(result, found.Address(), type.ValueStorage()->size);
}

void Expression::CompileRuntime(Binding& binding) {
    if (++binding._nodes > cMaxNodes)
        throw InvalidOperationException("An expression has too many parts, or is a part of itself.");
    if (++binding._depth > cMaxDepth) throw InvalidOperationException("An expression is nested too deeply.");
    Bind(binding);
    --binding._depth; // exceptions skip this line, but the binding isn't used afterwards
}

Ref<Expression> Expression::CheckResultType(Diagnostics& diagnostics, const Ref<Expression>& expression,
                                            const Type* expectedType) {
    if (!expression || !expression->ResultType()) {
        diagnostics.LogError("Expression type not defined");
        return expression;
    }
    if (!expectedType) return expression;
    if (Ref<Expression> converted = CastOperator::TryCast(expression, *expectedType)) return converted;
    diagnostics.LogError("Expression type mismatch. Expected: {0} actual: {1}", *expectedType,
                         *expression->ResultType());
    return expression;
}

void Expression::RaiseUnbound(const Context& context, std::initializer_list<const Expression*> operands) const {
    for (const Expression* operand : operands)
        if (operand) operand->Evaluate(context);
    throw NullReferenceException(GetType().FullName() +
                                 " has not been compiled, or no longer fits the types of its operands.");
}

void CompileChild(Ref<Expression>& child, ExpressionCompilationContext& compilation, const Type* expectedType) {
    if (child)
        child = child->CompileOffline(compilation, expectedType);
    else
        compilation.Diagnostics.LogError("Expression type not defined");
}

void CompileChildren(Expressions& children, ExpressionCompilationContext& compilation) {
    for (Ref<Expression>& child : children) CompileChild(child, compilation);
}

void BindChildren(const Expressions& children, Binding& binding) {
    for (const Ref<Expression>& child : children) child->CompileRuntime(binding);
}

} // namespace Qz::Express
