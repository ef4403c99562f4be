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

CompiledExpressionBody::CompiledExpressionBody(Ref<Expression> expression) : _expression(std::move(expression)) {
    if (sCollector) sCollector->_made.push_back(WeakTo(this));
}

void CompiledExpressionBody::Compile(ExpressionCompilationContext& context) {
    CompileChild(_expression, context, &ResultType());
    _compiled = true;
}

void CompiledExpressionBody::PostDeserializeRoot(InspectionTableRegistry& inspectionRegistry) {
    Binding binding(inspectionRegistry, ContextType());
    // A tree that is refused stays out: it may have no end.
    Ref<Expression> root = std::exchange(_expression, nullptr);
    root->CompileRuntime(binding);
    _expression = std::move(root);
    _compiled = true;
}

} // namespace Qz::Express
