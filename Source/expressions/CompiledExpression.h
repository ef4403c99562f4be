#pragma once
// An expression as content holds it: for objects of one type, with a result of another.
//
//     Ref<CompiledExpression<IShopContext, int32_t>> _price;
//     int32_t price = _price->Evaluate(context);                    // raises what goes wrong
//     if (bool open; _isOpen->TryEvaluate(context, open) && open) …
//     _price = CompiledExpression<IShopContext, int32_t>::FromValue(5);
//
// It is made by Compiler.h, stored with the content, and bound by PostDeserializeRoot after it was loaded.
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
    virtual void PostDeserializeRoot(InspectionTableRegistry& inspectionRegistry) = 0;
};

// Collects the compiled expressions that this thread makes while it lives, so that they can be bound afterwards:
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

    std::vector<Ref<ICompiledExpression>> Take(); // those that are still held by someone

private:
    friend class CompiledExpressionBody;
    std::vector<WeakRef<CompiledExpressionBody>> _made;
    NewExpressions* _outer;
};

// All that doesn't depend on the types.
class CompiledExpressionBody : public Object, public ICompiledExpression {
public:
    bool Compiled() const override { return _compiled; }
    void Compile(ExpressionCompilationContext& context) override;
    void PostDeserializeRoot(InspectionTableRegistry& inspectionRegistry) override;

protected:
    explicit CompiledExpressionBody(Ref<Expression> expression);

    Ref<Expression> _expression;
    bool _compiled = false;
};

template<class TContext, class TResult> class CompiledExpression final : public CompiledExpressionBody {
public:
    explicit CompiledExpression(Ref<Expression> expression = {}) : CompiledExpressionBody(std::move(expression)) {}
    static void Describe(DescriptionOf<CompiledExpression>& type) {
        type.template Implements<ICompiledExpression>().Mark(Serialization::SerializedType());
        type.template Constructor<>();
        type.Field("_expression", &CompiledExpression::_expression).Mark(Serialization::SerializedField());
    }
    static Ref<CompiledExpression> FromValue(TResult value) {
        auto result = New<CompiledExpression>(New<LiteralExpression<TResult>>(std::move(value)));
        result->_compiled = true;
        return result;
    }

    const Type& ContextType() const override { return TypeOf<TContext>(); }
    const Type& ResultType() const override { return TypeOf<TResult>(); }

    TResult Evaluate(const TContext* context) const {
        const Context seen(context);
        if constexpr (std::is_trivially_copyable_v<TResult> && Qz::Detail::cHold<TResult> == Hold::InPlace) {
            if (_expression->ResultType() == &TypeOf<TResult>()) {
                TResult result;
                _expression->Compute(seen, &result);
                return result;
            }
        }
        return Core::ConvertTo<TResult>(_expression->Evaluate(seen));
    }
    TResult Evaluate(const Ref<TContext>& context) const { return Evaluate(context.Get()); }

    // Gives the default, and false, if anything goes wrong.
    bool TryEvaluate(const TContext* context, TResult& result) const noexcept {
        try {
            result = Evaluate(context);
            return true;
        } catch (...) {
            result = TResult();
            return false;
        }
    }
    bool TryEvaluate(const Ref<TContext>& context, TResult& result) const noexcept {
        return TryEvaluate(context.Get(), result);
    }
    TResult EvaluateOrDefault(const TContext* context, TResult defaultValue) const {
        TResult result;
        return TryEvaluate(context, result) ? result : defaultValue;
    }
    TResult EvaluateOrDefault(const Ref<TContext>& context, TResult defaultValue) const {
        return EvaluateOrDefault(context.Get(), std::move(defaultValue));
    }

    // Without a context, for those who check content: only if the text was nothing but a value of this type.
    bool TryGetLiteralValue(TResult& result) const {
        const auto literal = _expression.As<LiteralExpression<TResult>>();
        result = literal ? literal->GetValue() : TResult();
        return literal != nullptr;
    }
};

} // namespace Qz::Express
