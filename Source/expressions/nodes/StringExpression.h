#pragma once
// Strings with expressions in them: 'badge_{level}', and the same for translated texts, which players read.
//
// A plain string names things, such as a picture or a season, so client and server format its numbers alike. A
// translated text has its numbers as its language writes them.
#include "core/localization/LocalizedString.h"
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class StringExpression final : public Expression {
public:
    explicit StringExpression(std::string format = {}, Expressions arguments = {})
        : _format(std::move(format)), _args(std::move(arguments)) {}
    static void Describe(DescriptionOf<StringExpression>& type);

    ValueView Look(const Context& context, Value& scratch) const override;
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

    ValueView Look(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;

    Ref<Core::LocalizedString> _format;
    Expressions _args;
};

} // namespace Qz::Express
