#include "expressions/nodes/StringExpression.h"

#include "core/helpers/TextHelpers.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

using Core::LocalizedString;

namespace {

// The evaluated arguments, and the same values in the form that FormatWith accepts.
struct EvaluatedArguments {
    std::vector<Value> values;
    std::vector<TextArgument> texts;

    EvaluatedArguments(const Expressions& arguments, const Context& context) {
        values.reserve(arguments.size());
        for (const Ref<Expression>& argument : arguments) values.push_back(argument->Evaluate(context));
        texts.assign(values.begin(), values.end());
    }
};

} // namespace

void StringExpression::Describe(DescriptionOf<StringExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_format", &StringExpression::_format).Mark(SerializedField());
    type.Field("_args", &StringExpression::_args).Mark(SerializedField());
}

Ref<Expression> StringExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    CompileChildren(_args, compilation);
    const int32_t placeholders = Core::IndexedPlaceholderCount(_format);
    if (static_cast<size_t>(placeholders) < _args.size())
        compilation.Diagnostics.LogError("Formatting string '{0}' has {1} placeholders but {2} arguments.", _format,
                                         placeholders, _args.size());
    _resultType = &TypeOf<std::string>();
    return CheckResultType(compilation, expectedType);
}

void StringExpression::Bind(Binding& binding) {
    BindChildren(_args, binding);
    _resultType = &TypeOf<std::string>();
}

ValueView StringExpression::EvaluateView(const Context& context, Value& scratch) const {
    scratch = FormatWith(InvariantCulture(), _format, EvaluatedArguments(_args, context).texts);
    return scratch;
}

void LocalizedStringExpression::Describe(DescriptionOf<LocalizedStringExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_format", &LocalizedStringExpression::_format).Mark(SerializedField());
    type.Field("_args", &LocalizedStringExpression::_args).Mark(SerializedField());
}

Ref<Expression> LocalizedStringExpression::CompileOffline(ExpressionCompilationContext& compilation,
                                                          const Type* expectedType) {
    CompileChildren(_args, compilation);
    _resultType = &TypeOf<LocalizedString>();
    return CheckResultType(compilation, expectedType);
}

void LocalizedStringExpression::Bind(Binding& binding) {
    BindChildren(_args, binding);
    _resultType = &TypeOf<LocalizedString>();
}

ValueView LocalizedStringExpression::EvaluateView(const Context& context, Value& scratch) const {
    scratch = _format->FormatWith(EvaluatedArguments(_args, context).texts);
    return scratch;
}

} // namespace Qz::Express
