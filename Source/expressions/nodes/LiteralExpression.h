#pragma once
// Literals: values that are written in the expression itself.
//
//     Ref<Expression> five = New<LiteralExpression<int32_t>>(5);
//     Ref<Expression> nothing = New<LiteralExpression<Value>>();
//
// A literal has its type from the start, and can be evaluated without being compiled.
#include "expressions/nodes/Expression.h"
#include "serialization/Markup.h"

namespace Qz::Express {

class Literal : public Expression {
public:
    bool IsLiteral() const noexcept final { return true; }
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) final {
        return CheckResultType(compilation, expectedType);
    }
    std::string ToString() const final;
};

template<class T> class LiteralExpression final : public Literal {
public:
    explicit LiteralExpression(T value = T()) : _value(std::move(value)) { _resultType = &TypeOf<T>(); }
    static void Describe(DescriptionOf<LiteralExpression>& type) {
        type.template Base<Expression>().Mark(Serialization::SerializedType());
        type.template Constructor<>();
        type.Field("_value", &LiteralExpression::_value).Mark(Serialization::SerializedField());
    }

    ValueView EvaluateView(const Context&, Value&) const override { return ValueView::Of(_value); }
    const T& GetValue() const noexcept { return _value; }

private:
    T _value;
};

// Provides the value of a literal that is known only later, such as a content object that is referred to by path.
class IDelayedLiteralProvider {
public:
    virtual ~IDelayedLiteralProvider() = default;
    virtual bool IsRuntimeOnly() const = 0;
    virtual Value GetValue() const = 0;
    virtual const Type* ValueType() const = 0; // known from the start; null if there is no such value
};

class DelayedLiteralExpression final : public Expression {
public:
    explicit DelayedLiteralExpression(Ref<IDelayedLiteralProvider> provider = {})
        : _valueProvider(std::move(provider)) {}
    static void Describe(DescriptionOf<DelayedLiteralExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;
    std::string ToString() const override;

private:
    void Bind(Binding& binding) override;

    Ref<IDelayedLiteralProvider> _valueProvider;
};

} // namespace Qz::Express
