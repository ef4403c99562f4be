#pragma once
// Calls a method: `player.HasItem('hat')`, `Math.Max(a, b)`. Without a receiver, the method belongs to the object that
// the expression is evaluated for, or to a global context whose members need no path.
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

    ValueView Look(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;
    using Found = Core::ConcreteMethod;
    void Use(const Found& found);
    std::vector<const Type*> TypesOfArguments() const;
    Found FindOnReceiver() const;
    Found FindElsewhere(ExpressionCompilationContext& compilation, bool hadReceiver);
    Found FindGlobal(ExpressionCompilationContext& compilation, Core::ArgumentTypes arguments);
    // Looks for a function of a static global context that can be called like a method of its first argument:
    // `speed.Normal()`.
    Found FindExtension(const InspectionTableRegistry& registry, Core::ArgumentTypes arguments) const;
    // Looks for a delegate that has the function's name and takes the arguments. If there is one, it becomes the
    // receiver.
    Found FindDelegate(ExpressionCompilationContext& compilation, const Ref<Expression>& receiver,
                       Core::ArgumentTypes arguments);

    Ref<Expression> _root;
    Expressions _args;
    std::string _functionName;
    bool _nullConditional = false;

    const Method* _method = nullptr;
    std::vector<Ref<Expression>> _converted; // the arguments, converted to the types of the parameters
    bool _holdsReceiver = true;              // keeps the receiver alive while the arguments are evaluated
};

} // namespace Qz::Express
