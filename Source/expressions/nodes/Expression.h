#pragma once
// One node of an expression. A tree of them lives through three stages:
//
//     root = root->CompileOffline(compilation, &TypeOf<int32_t>());   // while content is made: names become types
//     root->CompileRuntime(binding);                                  // after it was stored and loaded
//     Value amount = root->Evaluate(Context(player));                 // any number of times, from any thread
//
// Evaluating changes no node. Numbers, records of numbers and other plain values are passed as bytes (Compute).
// Everything else is viewed where it is stored (Look), so that nothing is copied or kept alive on the way. The methods
// that an expression calls mustn't change values that it has read but not used yet. If evaluating one operand could
// destroy the value of another, the node keeps that value alive.
#include "expressions/Diagnostics.h"
#include "runtime/objects/Ref.h"
#include "runtime/types/Array.h"

namespace Qz::Express {

class InspectionTableRegistry;

// Passed to each node that is compiled: where to look up names, and where to report errors.
struct ExpressionCompilationContext {
    Express::Diagnostics& Diagnostics;
    InspectionTableRegistry& InspectionRegistry;
    const Type& ContextType;
};

// Binds a loaded tree to the types of this program. Limits the tree's depth and size, because in a damaged file a node
// may contain itself.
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

// The object that an expression is evaluated for: any Ref, or a pointer to an object.
class Context : public ValueView {
public:
    Context(std::nullptr_t = nullptr) noexcept {}
    template<class T> Context(const T* object) : _seenAs(&TypeOf<T>()), _self(object) {
        if (object) static_cast<ValueView&>(*this) = ValueView(*ObjectOf(object));
    }
    template<class T> Context(const Ref<T>& object) : Context(object.Get()) {}

    // Returns the same object, seen as another type. Throws InvalidCastException if the object isn't of that type.
    Context As(const Type& type) const;
    bool IsSeenAs(const Type& type) const noexcept { return _seenAs == &type; }

    // The object's address, cast to the type that the expression was compiled for. If this type is an interface, the
    // address differs from the object's own.
    const void* Self() const noexcept { return _self; }

private:
    const Type* _seenAs = nullptr;
    const void* _self = nullptr;
};

// A Context that accepts only a T. It lets the compiler check that an expression for a T is evaluated for a T.
template<class T> class ContextOf : public Context {
public:
    using Context::Context;
    ContextOf(const T* object) : Context(object) {}
    template<class U>
        requires std::convertible_to<U*, const T*>
    ContextOf(const Ref<U>& object) : Context(static_cast<const T*>(object.Get())) {}
};

class Expression : public Object {
public:
    static constexpr int32_t cMaxDepth = 512;
    static constexpr int32_t cMaxNodes = 20'000;

    static void Describe(DescriptionOf<Expression>& type);

    // Null for a node that isn't bound, or couldn't be.
    const Type* ResultType() const noexcept { return _resultType; }
    // Whether the result may be empty although its type is a number or another plain value.
    bool IsOptional() const noexcept { return _isOptional; }
    virtual bool IsLiteral() const noexcept { return false; }

    Value Evaluate(const Context& context) const;

    // Evaluates the node and returns a view of the result where it is stored. If the result is new, `scratch` holds it.
    virtual ValueView Look(const Context& context, Value& scratch) const = 0;
    // Evaluates a node whose results are copied as bytes, and writes the result to `result`. Throws if there is none.
    virtual void Compute(const Context& context, void* result) const;

    // Finds out what the names mean, and the node's type. Returns the node that replaces this one; errors go to the
    // diagnostics. With an expected type, the result is converted to it.
    virtual Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) = 0;
    // Looks up the members and types, which aren't stored. A node whose members no longer exist is left without a type,
    // and throws when it is evaluated.
    void CompileRuntime(Binding& binding);

    // Returns the expression, or a node that converts its result to `expectedType`, and reports an error if neither is
    // possible.
    static Ref<Expression> CheckResultType(Diagnostics& diagnostics, const Ref<Expression>& expression,
                                           const Type* expectedType);

protected:
    virtual void Bind(Binding& binding) {}

    // Always throws. Called when a node that couldn't be bound is evaluated. Evaluates the operands first, because
    // their exceptions say best what is missing.
    [[noreturn]] void RaiseUnbound(const Context& context, std::initializer_list<const Expression*> operands) const;

    Ref<Expression> Checked(ExpressionCompilationContext& compilation, const Type* expectedType) {
        return CheckResultType(compilation.Diagnostics, RefTo(this), expectedType);
    }

    const Type* _resultType = nullptr;
    bool _isOptional = false;
};

using Expressions = Array<Ref<Expression>>;

// These compile and bind a node's children. A missing child is reported.
void CompileChild(Ref<Expression>& child, ExpressionCompilationContext& compilation,
                  const Type* expectedType = nullptr);
void CompileChildren(Expressions& children, ExpressionCompilationContext& compilation);
void BindChildren(const Expressions& children, Binding& binding);

} // namespace Qz::Express
