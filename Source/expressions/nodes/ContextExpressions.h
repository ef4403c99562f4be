#pragma once
// The nodes that member accesses and calls start from: the object that the expression is evaluated for, the instance of
// a global context, or the static members of a type.
#include "expressions/nodes/Expression.h"
#include "serialization/versions/SerializedTypeRef.h"

namespace Qz::Express {

class ContextExpression : public Expression {
public:
    explicit ContextExpression(const Type* type = nullptr) { _resultType = type; }
    static void Describe(DescriptionOf<ContextExpression>& type);

    ValueView EvaluateView(const Context& context, Value&) const override { return context; }
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

protected:
    void Bind(Binding& binding) override { _resultType = &binding.ContextType; }
};

class GlobalContextExpression final : public ContextExpression {
public:
    explicit GlobalContextExpression(const Type* type = nullptr) : ContextExpression(type), _typeRef(type) {}
    static void Describe(DescriptionOf<GlobalContextExpression>& type);

    ValueView EvaluateView(const Context&, Value&) const override { return _instance; }
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override {
        return CheckResultType(compilation, expectedType);
    }

private:
    void Bind(Binding& binding) override;

    Serialization::SerializedTypeRef _typeRef;
    Value _instance; // created when the expression is bound
};

class StaticContextExpression final : public Expression {
public:
    explicit StaticContextExpression(const Type* type = nullptr) : _typeRef(type) { _resultType = type; }
    static void Describe(DescriptionOf<StaticContextExpression>& type);

    ValueView EvaluateView(const Context&, Value&) const override { return {}; }
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override {
        return CheckResultType(compilation, expectedType);
    }

private:
    void Bind(Binding&) override { _resultType = _typeRef.GetType(); }

    Serialization::SerializedTypeRef _typeRef;
};

} // namespace Qz::Express
