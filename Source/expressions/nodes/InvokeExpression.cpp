#include "expressions/nodes/InvokeExpression.h"

#include "expressions/Conversions.h"
#include "expressions/nodes/CastOperator.h"
#include "expressions/nodes/ContextExpressions.h"
#include "expressions/nodes/InspectExpression.h"
#include "runtime/text/Strings.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;
using Core::ConcreteMethod;

void InvokeExpression::Describe(DescriptionOf<InvokeExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_root", &InvokeExpression::_root).Mark(SerializedField());
    type.Field("_args", &InvokeExpression::_args).Mark(SerializedField());
    type.Field("_functionName", &InvokeExpression::_functionName).Mark(SerializedField());
    type.Field("_nullConditional", &InvokeExpression::_nullConditional).Mark(SerializedField());
}

static ConcreteMethod TakeIfAccepted(const Method* invoke, Core::ArgumentTypes arguments) {
    if (!invoke || !Core::Accepts(*invoke, arguments)) return {};
    return {invoke, &Core::ResultOf(*invoke)};
}

std::vector<const Type*> InvokeExpression::TypesOfArguments() const {
    std::vector<const Type*> types;
    for (const Ref<Expression>& argument : _args) types.push_back(argument->ResultType());
    return types;
}

ConcreteMethod InvokeExpression::FindOnReceiver() const {
    const std::vector<const Type*> arguments = TypesOfArguments();
    if (!_root->ResultType() || std::ranges::count(arguments, nullptr)) return {};
    if (const Ref<InspectExpression> member = _root.As<InspectExpression>(); member && member->GetInvokeMethod())
        return _functionName == "Invoke" ? TakeIfAccepted(member->GetInvokeMethod(), arguments) : ConcreteMethod();
    return Core::FindConcreteMethod(*_root->ResultType(), _functionName, arguments);
}

Ref<Expression> InvokeExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    Diagnostics& diagnostics = compilation.Diagnostics;
    const bool hadReceiver = _root != nullptr;
    if (hadReceiver)
        CompileChild(_root, compilation);
    else
        _root = New<ContextExpression>(&compilation.ContextType);
    CompileChildren(_args, compilation);
    if (diagnostics.HasErrors()) return RefTo(this);

    ConcreteMethod found = FindOnReceiver();
    if (const Method* method = found.method; method && method->isStatic && !_root.As<StaticContextExpression>()) {
        if (!_root.As<ContextExpression>()) {
            diagnostics.LogError("Unable to access static method {0} on a non-static instance", _functionName);
            return RefTo(this);
        }
        _root = New<StaticContextExpression>(_root->ResultType());
    }
    if (!found.method) found = FindElsewhere(compilation, hadReceiver);
    if (!found.method) {
        std::vector<std::string_view> names;
        for (const Type* type : TypesOfArguments()) names.push_back(type->Name());
        if (!diagnostics.HasErrors())
            diagnostics.LogError("Method {0} does not exist in the context with parameters: {1}", _functionName,
                                 Join(names, ", "));
        return RefTo(this);
    }
    if (!found.method->isStatic && _root.As<StaticContextExpression>()) {
        diagnostics.LogError("Unable to access non-static method '{0}' on a context ({1}) that cannot be initialized",
                             _functionName, *_root->ResultType());
        return RefTo(this);
    }
    if (!found.method->result) {
        diagnostics.LogError("Method {0} returns no value", _functionName);
        return RefTo(this);
    }

    for (size_t i = 0; i < _args.size(); ++i)
        if (const Ref<Expression> converted =
                CastOperator::TryCast(_args[i], *found.method->parameters[i].storage->type))
            _args[i] = converted;
    SetMethod(found);
    return CheckResultType(compilation, expectedType);
}

ConcreteMethod InvokeExpression::FindElsewhere(ExpressionCompilationContext& compilation, bool hadReceiver) {
    const std::vector<const Type*> arguments = TypesOfArguments();
    if (const ConcreteMethod found = FindDelegate(compilation, _root, arguments); found.method) return found;
    if (const ConcreteMethod found = FindExtension(compilation.InspectionRegistry, arguments); found.method) {
        _args.insert(_args.begin(), std::exchange(_root, New<StaticContextExpression>(found.method->declaringType)));
        return found;
    }
    return hadReceiver ? ConcreteMethod() : FindGlobal(compilation, arguments);
}

ConcreteMethod InvokeExpression::FindExtension(const InspectionTableRegistry& registry,
                                               Core::ArgumentTypes arguments) const {
    for (const ConfiguredContext& context : registry.GlobalContexts()) {
        if (context.hasInstance) continue;
        const ConcreteMethod found =
            Core::GetExtensionsMethod(*_root->ResultType(), *context.type, _functionName, arguments);
        if (found.method) return found;
    }
    return {};
}

ConcreteMethod InvokeExpression::FindGlobal(ExpressionCompilationContext& compilation, Core::ArgumentTypes arguments) {
    for (const ConfiguredContext& context : compilation.InspectionRegistry.GlobalContexts()) {
        if (!context.isPathOptional) continue;
        if (const ConcreteMethod found = Core::FindConcreteMethod(*context.type, _functionName, arguments);
            found.method) {
            const Ref<Expression> receiver = context.CreateRoot(found.method->isStatic);
            // If there is no instance, the caller reports an error.
            _root = receiver ? receiver : context.CreateRoot(true);
            return found;
        }
        if (const ConcreteMethod found = FindDelegate(compilation, context.CreateRoot(), arguments); found.method)
            return found;
    }
    return {};
}

ConcreteMethod InvokeExpression::FindDelegate(ExpressionCompilationContext& compilation,
                                              const Ref<Expression>& receiver, Core::ArgumentTypes arguments) {
    const FoundMember member = FindMember(*receiver->ResultType(), _functionName);
    const ConcreteMethod invoke = member ? TakeIfAccepted(member.GetInvokeMethod(), arguments) : ConcreteMethod();
    if (!invoke.method) return {};
    if (!member.IsStatic() && receiver.As<StaticContextExpression>()) {
        compilation.Diagnostics.LogError(
            "Unable to access non-static member '{0}' on a context ({1}) that cannot be initialized", _functionName,
            *receiver->ResultType());
        return {};
    }
    _root = InspectExpression::CreateCompiled(receiver, _functionName, member, _nullConditional,
                                              compilation.InspectionRegistry);
    _functionName = "Invoke";
    return invoke;
}

void InvokeExpression::Bind(Binding& binding) {
    if (_root) _root->CompileRuntime(binding);
    BindChildren(_args, binding);
    SetMethod(_root ? FindOnReceiver() : ConcreteMethod());
}

void InvokeExpression::SetMethod(const ConcreteMethod& found) {
    _method = found.method && found.method->result ? found.method : nullptr;
    _resultType = _method ? found.result : nullptr;
    _isOptional = _method && _method->result->hold == Hold::Optional;
    _holdsReceiver = std::ranges::any_of(_args, [](const Ref<Expression>& each) { return !each->IsLiteral(); });
    _converted.clear();
    for (size_t i = 0; _method && i < _args.size(); ++i) {
        // If there is no conversion, the parameter is generic, and accepts the argument unchanged.
        Ref<Expression> argument = CastOperator::TryCast(_args[i], *_method->parameters[i].storage->type);
        _converted.push_back(argument ? std::move(argument) : _args[i]);
    }
}

ValueView InvokeExpression::EvaluateView(const Context& context, Value& scratch) const {
    if (!_method) {
        for (const Ref<Expression>& argument : _args) argument->Evaluate(context);
        RaiseUnbound(context, {_root.Get()});
    }
    Value receiverScratch;
    ValueView receiver = _root->EvaluateView(context, receiverScratch);
    if (_nullConditional && !_method->isStatic && receiver.IsEmpty()) {
        scratch = NullConditionalResult(*_method->result);
        return scratch;
    }
    // Evaluating an argument may change the object that contains the receiver, so the receiver is kept alive. Methods
    // of records are always called on a copy.
    if ((_holdsReceiver || !_method->declaringType->IsHeldByRef()) && !receiver.IsEmpty()) {
        receiverScratch = Value(receiver);
        receiver = Place(receiverScratch);
    }

    constexpr size_t cOnStack = 4;
    std::array<Value, cOnStack> few;
    std::vector<Value> many(_converted.size() > cOnStack ? _converted.size() : 0);
    Value* arguments = many.empty() ? few.data() : many.data();
    for (size_t i = 0; i < _converted.size(); ++i) {
        arguments[i] = _converted[i]->Evaluate(context);
        if (_nullConditional && _method->isStatic && arguments[0].IsEmpty()) { // an extension method of a null object
            scratch = NullConditionalResult(*_method->result);
            return scratch;
        }
        const Storage& wanted = *_method->parameters[i].storage;
        // If an argument is a null string or collection, but the parameter can't be null, an empty one is passed.
        if (arguments[i].IsEmpty() && wanted.hold == Hold::InPlace && IsClassType(*wanted.type))
            arguments[i] = wanted.type->Zero();
    }

    void* instance = _method->isStatic ? nullptr : const_cast<void*>(PointerAs(*_method->declaringType, receiver));
    scratch = _method->call(_method->function, instance, arguments);
    if (!scratch.IsEmpty() && _resultType != _method->result->type && !IsAssignable(*_resultType, scratch.GetType()))
        RaiseWrongType(scratch.GetType(), *_resultType); // only possible for generic methods
    return scratch;
}

} // namespace Qz::Express
