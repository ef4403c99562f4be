#include "expressions/nodes/StringExpression.h"

#include "core/helpers/TextHelpers.h"
#include "runtime/text/Culture.h"
#include "runtime/types/Describe.h"

namespace Qz::Express {

using Core::LocalizedString;

namespace {

// The values of the arguments, and the same as parts of a sentence.
struct Filling {
    std::vector<Value> values;
    std::vector<TextArgument> texts;

    Filling(const Expressions& arguments, const ValueView& context) {
        values.reserve(arguments.size());
        for (const Ref<Expression>& argument : arguments) values.push_back(argument->Evaluate(context));
        texts.assign(values.begin(), values.end());
    }
};

} // namespace

void StringExpression::Describe(DescriptionOf<StringExpression>& type) {
    type.Base<Expression>();
    type.Constructor<>();
    type.Field("_format", &StringExpression::_format);
    type.Field("_args", &StringExpression::_args);
}

Ref<Expression> StringExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    Express::CompileOffline(_args, compilation);
    const int32_t placeholders = Core::IndexedPlaceholderCount(_format);
    if (static_cast<size_t>(placeholders) < _args.size())
        compilation.Diagnostics.LogError("Formatting string '{0}' has {1} placeholders but {2} arguments.", _format,
                                         placeholders, _args.size());
    _resultType = &TypeOf<std::string>();
    return Checked(compilation, expectedType);
}

void StringExpression::Bind(Binding& binding) {
    CompileRuntime(_args, binding);
    _resultType = &TypeOf<std::string>();
}

ValueView StringExpression::Look(const ValueView& context, Value& room) const {
    room = FormatWith(DeviceCulture(), _format, Filling(_args, context).texts);
    return room;
}

void LocalizedStringExpression::Describe(DescriptionOf<LocalizedStringExpression>& type) {
    type.Base<Expression>();
    type.Constructor<>();
    type.Field("_format", &LocalizedStringExpression::_format);
    type.Field("_args", &LocalizedStringExpression::_args);
}

Ref<Expression> LocalizedStringExpression::CompileOffline(ExpressionCompilationContext& compilation,
                                                          const Type* expectedType) {
    Express::CompileOffline(_args, compilation);
    _resultType = &TypeOf<LocalizedString>();
    return Checked(compilation, expectedType);
}

void LocalizedStringExpression::Bind(Binding& binding) {
    CompileRuntime(_args, binding);
    _resultType = &TypeOf<LocalizedString>();
}

ValueView LocalizedStringExpression::Look(const ValueView& context, Value& room) const {
    room = _format->FormatWith(Filling(_args, context).texts);
    return room;
}

} // namespace Qz::Express
