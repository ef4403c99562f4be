#pragma once
// Strings and translated texts with embedded expressions, such as 'badge_{level}'.
//
// A plain string is an identifier, such as the name of an image or a season, so its numbers are formatted independently
// of the language. In a translated text, numbers are formatted for the player's language.
#include "core/localization/LocalizedString.h"
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class StringExpression final : public Expression {
public:
    explicit StringExpression(std::string format = {}, Expressions arguments = {})
        : _format(std::move(format)), _args(std::move(arguments)) {}
    static void Describe(DescriptionOf<StringExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;

    std::string _format;
    Expressions _args;
};

class LocalizedStringExpression final : public Expression {
public:
    explicit LocalizedStringExpression(Ref<Core::LocalizedString> format = {}, Expressions arguments = {})
        : _format(std::move(format)), _args(std::move(arguments)) {}
    static void Describe(DescriptionOf<LocalizedStringExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;

    Ref<Core::LocalizedString> _format;
    Expressions _args;
};

} // namespace Qz::Express
