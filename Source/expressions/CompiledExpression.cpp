#include "expressions/CompiledExpression.h"

#include "expressions/members/InspectionTableRegistry.h"

namespace Qz::Express {

static thread_local NewExpressions* sCollector = nullptr;

NewExpressions::NewExpressions() : _outer(std::exchange(sCollector, this)) {}
NewExpressions::~NewExpressions() { sCollector = _outer; }

std::vector<Ref<ICompiledExpression>> NewExpressions::Take() {
    std::vector<Ref<ICompiledExpression>> alive;
    for (const WeakRef<CompiledExpressionBody>& made : std::exchange(_made, {}))
        if (Ref<CompiledExpressionBody> expression = made.Lock()) alive.push_back(std::move(expression));
    return alive;
}

CompiledExpressionBody::CompiledExpressionBody(Ref<Expression> expression, const Type* contextType)
    : _expression(std::move(expression)), _contextType(contextType) {
    if (sCollector) sCollector->_made.push_back(WeakTo(this));
}

void CompiledExpressionBody::Describe(TypeDescription& type, Ref<Object> (*make)()) {
    type.Implements<ICompiledExpression>().Mark(Serialization::SerializedType());
    type.Factory(make);
    type.Field("_expression", &CompiledExpressionBody::_expression).Mark(Serialization::SerializedField());
}

void CompiledExpressionBody::DescribeContext(TypeDescription& type) {
    type.Field("_contextIndex", &CompiledExpressionBody::_contextIndex).Mark(Serialization::SerializedField());
}

const Type& CompiledExpressionBody::ContextType() const {
    if (!_contextType) throw InvalidOperationException("The type that the expression is evaluated for isn't set.");
    return *_contextType;
}

void CompiledExpressionBody::SetTree(Ref<Expression> expression, const Type* contextType) {
    _expression = std::move(expression);
    if (_contextType) return;
    _contextType = contextType;
    _contextIndex = 0; // Compile sets the real index
}

void CompiledExpressionBody::Compile(ExpressionCompilationContext& context) {
    if (_contextIndex >= 0) _contextIndex = context.InspectionRegistry.GetOrAddContextIndex(ContextType());
    CompileChild(_expression, context, &ResultType());
    _compiled = true;
}

void CompiledExpressionBody::PostDeserializeRoot(InspectionTableRegistry& inspectionRegistry) {
    if (_contextIndex >= 0) _contextType = &inspectionRegistry.ContextAt(_contextIndex);
    Binding binding(inspectionRegistry, ContextType());
    // In a corrupt file, a node may contain itself. CompileRuntime then throws, and the expression is left without a
    // tree.
    Ref<Expression> root = std::exchange(_expression, nullptr);
    root->CompileRuntime(binding);
    _expression = std::move(root);
    _compiled = true;
}

} // namespace Qz::Express
