#pragma once
// A compiled expression from the content. It is evaluated for a context object of one type, and returns a value of
// another type.
//
//     Ref<CompiledExpression<IShopContext, int32_t>> _price;
//     int32_t price = _price->Evaluate(context);                    // throws if the evaluation fails
//     if (bool open; _isOpen->TryEvaluate(context, open) && open) …
//     _price = CompiledExpression<IShopContext, int32_t>::FromValue(5);
//
// Classes that support any type of context, such as prices and conditions, hold an AnyCompiledExpression<int32_t>.
//
// Compiler.h creates these expressions. They are stored with the content, and bound by PostDeserializeRoot after
// loading.
#include "core/helpers/ValueConversion.h"
#include "expressions/nodes/LiteralExpression.h"
#include "serialization/Markup.h"

namespace Qz::Express {

class ICompiledExpression {
public:
    virtual ~ICompiledExpression() = default;
    virtual const Type& ContextType() const = 0;
    virtual const Type& ResultType() const = 0;
    virtual bool Compiled() const = 0;
    virtual void Compile(ExpressionCompilationContext& context) = 0;
    // Returns the actual type of the results. It may be more specific than ResultType().
    virtual const Type* ActualResultType() const = 0;
    virtual void PostDeserializeRoot(InspectionTableRegistry& inspectionRegistry) = 0;
};

// Collects the compiled expressions that are created on its thread during its lifetime, so that they can be bound
// afterwards:
//
//     NewExpressions made;
//     … load or compile …
//     for (const Ref<ICompiledExpression>& expression : made.Take()) expression->PostDeserializeRoot(registry);
class CompiledExpressionBody;
class NewExpressions {
public:
    NewExpressions();
    ~NewExpressions();
    NewExpressions(const NewExpressions&) = delete;

    std::vector<Ref<ICompiledExpression>> Take(); // returns the expressions that still exist

private:
    friend class CompiledExpressionBody;
    std::vector<WeakRef<CompiledExpressionBody>> _made;
    NewExpressions* _outer;
};

// The part of a compiled expression that doesn't depend on the types of its context and result.
class CompiledExpressionBody : public Object, public ICompiledExpression {
public:
    const Type& ContextType() const final;
    bool Compiled() const override { return _compiled; }
    void Compile(ExpressionCompilationContext& context) override;
    const Type* ActualResultType() const override { return _expression ? _expression->ResultType() : nullptr; }
    void PostDeserializeRoot(InspectionTableRegistry& inspectionRegistry) override;

    // Sets the parsed tree. `contextType` is only used if the expression's class doesn't determine the type of the
    // context.
    void SetTree(Ref<Expression> expression, const Type* contextType);
    const Ref<Expression>& Tree() const noexcept { return _expression; }

protected:
    CompiledExpressionBody(Ref<Expression> expression, const Type* contextType);
    static void Describe(TypeDescription& type, Ref<Object> (*make)());
    static void DescribeContext(TypeDescription& type); // for classes whose context type is set at run time

    Ref<Expression> _expression;
    bool _compiled = false;

private:
    const Type* _contextType;
    int32_t _contextIndex = -1; // index of the context's type in the registry; -1 if the class determines that type
};

// An expression whose context type is known only at run time, because it depends on the surrounding content.
template<class TResult> class AnyCompiledExpression : public CompiledExpressionBody {
public:
    explicit AnyCompiledExpression(Ref<Expression> expression = {}, const Type* contextType = nullptr)
        : CompiledExpressionBody(std::move(expression), contextType) {}
    static void Describe(DescriptionOf<AnyCompiledExpression>& type) {
        CompiledExpressionBody::Describe(type, &NewObject<AnyCompiledExpression>);
        CompiledExpressionBody::DescribeContext(type);
    }

    const Type& ResultType() const final { return TypeOf<TResult>(); }

    TResult Evaluate(const Context& context) const {
        return context.IsSeenAs(ContextType()) ? Run(context) : Run(context.As(ContextType()));
    }
    // Returns false, and sets `result` to its default value, if the evaluation fails.
    bool TryEvaluate(const Context& context, TResult& result) const noexcept {
        try {
            result = Evaluate(context);
            return true;
        } catch (...) {
            result = TResult();
            return false;
        }
    }
    TResult EvaluateOrDefault(const Context& context, TResult defaultValue) const {
        TResult result;
        return TryEvaluate(context, result) ? result : defaultValue;
    }

    // Reads the value if the expression is just a literal of this type, otherwise returns false. Content checks use
    // this function, because they have no context.
    bool TryGetLiteralValue(TResult& result) const {
        const auto literal = _expression.As<LiteralExpression<TResult>>();
        result = literal ? literal->GetValue() : TResult();
        return literal != nullptr;
    }

protected:
    // The type of `context` must be the one that the expression was compiled for; see Context::As.
    TResult Run(const Context& context) const {
        if constexpr (std::is_trivially_copyable_v<TResult> && Qz::Detail::cHold<TResult> == Hold::InPlace) {
            if (_expression->ResultType() == &TypeOf<TResult>()) {
                TResult result;
                _expression->Compute(context, &result);
                return result;
            }
        }
        return Core::ConvertTo<TResult>(_expression->Evaluate(context));
    }
};

template<class TContext, class TResult> class CompiledExpression final : public AnyCompiledExpression<TResult> {
public:
    using Any = AnyCompiledExpression<TResult>;

    explicit CompiledExpression(Ref<Expression> expression = {}) : Any(std::move(expression), &TypeOf<TContext>()) {}
    static void Describe(DescriptionOf<CompiledExpression>& type) {
        CompiledExpressionBody::Describe(type, &NewObject<CompiledExpression>);
    }
    static Ref<CompiledExpression> FromValue(TResult value) {
        auto result = New<CompiledExpression>(New<LiteralExpression<TResult>>(std::move(value)));
        result->_compiled = true;
        return result;
    }

    TResult Evaluate(const ContextOf<TContext>& context) const { return Any::Run(context); }
    bool TryEvaluate(const ContextOf<TContext>& context, TResult& result) const noexcept {
        return Any::TryEvaluate(context, result);
    }
    TResult EvaluateOrDefault(const ContextOf<TContext>& context, TResult defaultValue) const {
        return Any::EvaluateOrDefault(context, std::move(defaultValue));
    }
};

} // namespace Qz::Express
