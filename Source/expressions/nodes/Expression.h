#pragma once
// One node of an expression. A tree of them lives through three stages:
//
//     root = root->CompileOffline(compilation, &TypeOf<int32_t>());   // while content is made: names become types
//     root->CompileRuntime(binding);                                  // after it was stored and loaded
//     Value amount = root->Evaluate(*context);                        // any number of times, from any thread
//
// Evaluating changes no node. Numbers, records of numbers and other plain values pass as bytes (Compute), everything
// else is looked at where it lies (Look), so that nothing is copied or held on the way. What an expression reads must
// not be changed by what it calls between reading and using it; nodes hold what could be lost to a call of their own.
#include "expressions/Diagnostics.h"
#include "runtime/objects/Ref.h"
#include "runtime/types/Array.h"

namespace Qz::Express {

class InspectionTableRegistry;

// What texts are compiled against.
struct ExpressionCompilationContext {
    Express::Diagnostics& Diagnostics;
    InspectionTableRegistry& InspectionRegistry;
    const Type& ContextType;
};

// What loaded trees are bound against. Trees come from files: it refuses those that are too deep, or too large because
// a node leads back to itself.
class Binding {
public:
    Binding(const InspectionTableRegistry& registry, const Type& contextType)
        : Registry(registry), ContextType(contextType) {}

    const InspectionTableRegistry& Registry;
    const Type& ContextType;

private:
    friend class Expression;
    int32_t _depth = 0;
    int32_t _nodes = 0;
};

class Expression : public Object {
public:
    static constexpr int32_t cMaxDepth = 256;
    static constexpr int32_t cMaxNodes = 20'000;

    static void Describe(DescriptionOf<Expression>& type);

    // None for a node that isn't bound, or couldn't be.
    const Type* ResultType() const noexcept { return _resultType; }
    // Whether it may give nothing although its type is a number or another plain value.
    bool IsOptional() const noexcept { return _isOptional; }
    virtual bool IsLiteral() const noexcept { return false; }

    Value Evaluate(const ValueView& context) const;

    // What the view shows lives in `room` if it was made just now, and wherever it is at home if not.
    virtual ValueView Look(const ValueView& context, Value& room) const = 0;
    // For results that are copied as bytes: puts one at `result`. Raises if there is none.
    virtual void Compute(const ValueView& context, void* result) const;

    // Finds what names mean, and the node's type. Gives the node that takes this one's place; errors go to the
    // diagnostics. With an expected type, the result is converted to it.
    virtual Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) = 0;
    // Finds again what isn't stored. A node whose members are gone is left without a type, and says so when evaluated.
    void CompileRuntime(Binding& binding);

    // The expression, or a node that converts what it gives to `expectedType`. Reports it if neither can be had.
    static Ref<Expression> CheckResultType(Diagnostics& diagnostics, const Ref<Expression>& expression,
                                           const Type* expectedType);

protected:
    virtual void Bind(Binding& binding) {}

    // For a node that can't work: evaluates what it stands on, because that knows best what is missing.
    [[noreturn]] void RaiseUnbound(const ValueView& context, std::initializer_list<const Expression*> operands) const;

    Ref<Expression> Checked(ExpressionCompilationContext& compilation, const Type* expectedType) {
        return CheckResultType(compilation.Diagnostics, RefTo(this), expectedType);
    }

    const Type* _resultType = nullptr;
    bool _isOptional = false;
};

using Expressions = Array<Ref<Expression>>;

void CompileOffline(Expressions& expressions, ExpressionCompilationContext& compilation);
void CompileRuntime(const Expressions& expressions, Binding& binding);
// A child that has to be there.
void CompileOffline(Ref<Expression>& expression, ExpressionCompilationContext& compilation,
                    const Type* expectedType = nullptr);

} // namespace Qz::Express
