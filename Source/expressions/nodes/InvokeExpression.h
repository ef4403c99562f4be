#pragma once
// Calls a method: `player.HasItem('hat')`, `Math.Max(a, b)`. Without a receiver, the method belongs to the object that
// the expression is evaluated for, or to a global context whose path is optional.
#include "core/reflection/GenericMethods.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class InvokeExpression final : public Expression {
public:
    InvokeExpression() = default;
    InvokeExpression(Ref<Expression> root, std::string functionName, Expressions arguments, bool nullConditional)
        : _root(std::move(root)), _args(std::move(arguments)), _functionName(std::move(functionName)),
          _nullConditional(nullConditional) {}
    static void Describe(DescriptionOf<InvokeExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;
    using ConcreteMethod = Core::ConcreteMethod;
    void SetMethod(const ConcreteMethod& found);
    std::vector<const Type*> TypesOfArguments() const;
    ConcreteMethod FindOnReceiver() const;
    ConcreteMethod FindElsewhere(ExpressionCompilationContext& compilation, bool hadReceiver);
    ConcreteMethod FindGlobal(ExpressionCompilationContext& compilation, Core::ArgumentTypes arguments);
    // Finds a function of a static global context that can be called like a method of its first argument, such as
    // `speed.Normal()`.
    ConcreteMethod FindExtension(const InspectionTableRegistry& registry, Core::ArgumentTypes arguments) const;
    // Finds a delegate that has the function's name and accepts the arguments. If there is one, it becomes the
    // receiver.
    ConcreteMethod FindDelegate(ExpressionCompilationContext& compilation, const Ref<Expression>& receiver,
                                Core::ArgumentTypes arguments);

    Ref<Expression> _root;
    Expressions _args;
    std::string _functionName;
    bool _nullConditional = false;

    const Method* _method = nullptr;
    std::vector<Ref<Expression>> _converted; // the arguments, converted to the parameter types
    bool _holdsReceiver = true;              // whether to keep the receiver alive while the arguments are evaluated
};

} // namespace Qz::Express
