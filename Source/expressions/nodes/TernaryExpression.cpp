#include "expressions/nodes/TernaryExpression.h"

#include "expressions/Conversions.h"
#include "expressions/nodes/CastOperator.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

void TernaryExpression::Describe(DescriptionOf<TernaryExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_conditional", &TernaryExpression::_conditional).Mark(SerializedField());
    type.Field("_trueBranch", &TernaryExpression::_trueBranch).Mark(SerializedField());
    type.Field("_falseBranch", &TernaryExpression::_falseBranch).Mark(SerializedField());
}

Ref<Expression> TernaryExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    CompileChild(_conditional, compilation, &TypeOf<bool>());
    CompileChild(_trueBranch, compilation);
    CompileChild(_falseBranch, compilation);
    FindCommonType();
    if (!_resultType) {
        const auto typeOf = [](const Ref<Expression>& branch) { return branch ? branch->ResultType() : nullptr; };
        compilation.Diagnostics.LogError("Each branch of a ternary expression must evaluate to a common type. True "
                                         "branch: {0}, false branch: {1}",
                                         typeOf(_trueBranch), typeOf(_falseBranch));
    }
    return CheckResultType(compilation, expectedType);
}

void TernaryExpression::Bind(Binding& binding) {
    _conditional->CompileRuntime(binding);
    _trueBranch->CompileRuntime(binding);
    _falseBranch->CompileRuntime(binding);
    FindCommonType();
}

void TernaryExpression::FindCommonType() {
    const Type* whenTrue = _trueBranch ? _trueBranch->ResultType() : nullptr;
    const Type* whenFalse = _falseBranch ? _falseBranch->ResultType() : nullptr;
    _resultType = nullptr;
    if (!whenTrue || !whenFalse) return;
    _resultType = CanConvertTo(*whenTrue, *whenFalse)   ? whenFalse
                  : CanConvertTo(*whenFalse, *whenTrue) ? whenTrue
                                                        : nullptr;
    if (!_resultType) return;
    _isOptional = _trueBranch->IsOptional() || _falseBranch->IsOptional();
    _trueResult = CastOperator::TryCast(_trueBranch, *_resultType);
    _falseResult = CastOperator::TryCast(_falseBranch, *_resultType);
}

const Expression& TernaryExpression::ChooseBranch(const Context& context) const {
    if (!_resultType || _conditional->ResultType() != &TypeOf<bool>())
        RaiseUnbound(context, {_conditional.Get(), _trueBranch.Get(), _falseBranch.Get()});
    bool isTrue;
    _conditional->Compute(context, &isTrue);
    return isTrue ? *_trueResult : *_falseResult;
}

ValueView TernaryExpression::EvaluateView(const Context& context, Value& scratch) const {
    return ChooseBranch(context).EvaluateView(context, scratch);
}
void TernaryExpression::Compute(const Context& context, void* result) const {
    ChooseBranch(context).Compute(context, result);
}

} // namespace Qz::Express
