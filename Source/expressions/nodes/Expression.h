#pragma once
// A node of an expression tree. The tree goes through three stages:
//
//     root = root->CompileOffline(compilation, &TypeOf<int32_t>());   // when content is built: resolves names
//     root->CompileRuntime(binding);                                  // after loading: looks up the members
//     Value amount = root->Evaluate(Context(player));                 // any number of times, from any thread
//
// Evaluation doesn't modify the nodes. Numbers, records of numbers and other plain values are copied as bytes
// (Compute). All other values are viewed in place (EvaluateView), without being copied or kept alive. Methods that an
// expression calls must not change values that the expression has read but not used yet. If evaluating one operand
// could destroy the value of another, the node keeps that value alive.
#include "expressions/Diagnostics.h"
#include "runtime/objects/Ref.h"
#include "runtime/types/Array.h"

namespace Qz::Express {

class InspectionTableRegistry;

// Passed to each node that is compiled, to look up names and report errors.
struct ExpressionCompilationContext {
    Express::Diagnostics& Diagnostics;
    InspectionTableRegistry& InspectionRegistry;
    const Type& ContextType;
};

// The state of binding a loaded tree to the program's types. The depth and size of the tree are limited, because in a
// corrupt file, a node may contain itself.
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

// The object that an expression is evaluated for. Any Ref or pointer to an object converts to a Context.
class Context : public ValueView {
public:
    Context(std::nullptr_t = nullptr) noexcept {}
    template<class T> Context(const T* object) : _seenAs(&TypeOf<T>()), _self(object) {
        if (object) static_cast<ValueView&>(*this) = ValueView(*ObjectOf(object));
    }
    template<class T> Context(const Ref<T>& object) : Context(object.Get()) {}

    // Returns a Context with the same object, cast to another type. Throws InvalidCastException if the object isn't of
    // that type.
    Context As(const Type& type) const;
    bool IsSeenAs(const Type& type) const noexcept { return _seenAs == &type; }

    // Returns the object's address, cast to the type that the expression was compiled for. If that type is an
    // interface, the address differs from that of the object itself.
    const void* Self() const noexcept { return _self; }

private:
    const Type* _seenAs = nullptr;
    const void* _self = nullptr;
};

// A Context that accepts only a T. It ensures at compile time that an expression for a T is evaluated for a T.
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

    // Returns null if the node hasn't been bound, or couldn't be bound.
    const Type* ResultType() const noexcept { return _resultType; }
    // Whether the result may be empty, even if its type is a number or another plain type.
    bool IsOptional() const noexcept { return _isOptional; }
    virtual bool IsLiteral() const noexcept { return false; }

    Value Evaluate(const Context& context) const;

    // Evaluates the node and returns a view of the result. If the result is a new value, `scratch` holds it.
    virtual ValueView EvaluateView(const Context& context, Value& scratch) const = 0;
    // Evaluates a node with a plain type, and writes the value's bytes to `result`. Throws if there is no value.
    virtual void Compute(const Context& context, void* result) const;

    // Resolves names, and determines the type of the node. Returns the node that replaces this one. If `expectedType`
    // isn't null, the result is converted to it. Errors are reported to the diagnostics.
    virtual Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) = 0;
    // Binds a loaded node: looks up its members and types. A node whose members no longer exist has no type, and throws
    // when it is evaluated.
    void CompileRuntime(Binding& binding);

    // Returns the expression, or a node that converts its result to `expectedType`. Reports an error if there is no
    // conversion.
    static Ref<Expression> CheckResultType(Diagnostics& diagnostics, const Ref<Expression>& expression,
                                           const Type* expectedType);

protected:
    virtual void Bind(Binding& binding) {}

    // Always throws. Called when a node that couldn't be bound is evaluated. Evaluates the operands first, because
    // their exceptions describe the cause best.
    [[noreturn]] void RaiseUnbound(const Context& context, std::initializer_list<const Expression*> operands) const;

    Ref<Expression> CheckResultType(ExpressionCompilationContext& compilation, const Type* expectedType) {
        return CheckResultType(compilation.Diagnostics, RefTo(this), expectedType);
    }

    const Type* _resultType = nullptr;
    bool _isOptional = false;
};

using Expressions = Array<Ref<Expression>>;

// These functions compile or bind a node's children. Compiling reports an error for each null child.
void CompileChild(Ref<Expression>& child, ExpressionCompilationContext& compilation,
                  const Type* expectedType = nullptr);
void CompileChildren(Expressions& children, ExpressionCompilationContext& compilation);
void BindChildren(const Expressions& children, Binding& binding);

} // namespace Qz::Express
