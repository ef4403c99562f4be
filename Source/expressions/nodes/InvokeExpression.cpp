#include "expressions/nodes/InvokeExpression.h"

#include "expressions/members/MethodLookup.h"
#include "expressions/nodes/CastOperator.h"
#include "expressions/nodes/ContextExpressions.h"
#include "expressions/nodes/InspectExpression.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

namespace Qz::Express {

void InvokeExpression::Describe(DescriptionOf<InvokeExpression>& type) {
    type.Base<Expression>();
    type.Constructor<>();
    type.Field("_root", &InvokeExpression::_root);
    type.Field("_args", &InvokeExpression::_args);
    type.Field("_functionName", &InvokeExpression::_functionName);
    type.Field("_nullConditional", &InvokeExpression::_nullConditional);
}

std::vector<const Type*> InvokeExpression::ArgumentTypes() const {
    std::vector<const Type*> types;
    for (const Ref<Expression>& argument : _args) types.push_back(argument->ResultType());
    return types;
}

const Method* InvokeExpression::FindOnReceiver() const {
    const std::vector<const Type*> arguments = ArgumentTypes();
    if (!_root->ResultType() || std::ranges::count(arguments, nullptr)) return nullptr;
    if (_functionName == "Invoke")
        if (const Ref<InspectExpression> member = _root.As<InspectExpression>(); member && member->Invoke())
            return Accepts(*member->Invoke(), arguments) ? member->Invoke() : nullptr;
    return FindMethod(*_root->ResultType(), _functionName, arguments);
}

Ref<Expression> InvokeExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    Diagnostics& diagnostics = compilation.Diagnostics;
    const bool hadReceiver = _root != nullptr;
    if (hadReceiver)
        Express::CompileOffline(_root, compilation);
    else
        _root = New<ContextExpression>(&compilation.ContextType);
    Express::CompileOffline(_args, compilation);
    if (diagnostics.HasErrors()) return RefTo(this);

    const Method* method = FindOnReceiver();
    if (method && method->isStatic && !_root.As<StaticContextExpression>()) {
        if (!_root.As<ContextExpression>()) {
            diagnostics.LogError("Unable to access static method {0} on a non-static instance", _functionName);
            return RefTo(this);
        }
        _root = New<StaticContextExpression>(_root->ResultType());
    }
    if (!method) method = FindElsewhere(compilation, hadReceiver);
    if (!method) {
        std::vector<std::string_view> names;
        for (const Type* type : ArgumentTypes()) names.push_back(type->Name());
        if (!diagnostics.HasErrors())
            diagnostics.LogError("Method {0} does not exist in the context with parameters: {1}", _functionName,
                                 Join(names, ", "));
        return RefTo(this);
    }
    if (!method->isStatic && _root.As<StaticContextExpression>()) {
        diagnostics.LogError("Unable to access non-static method '{0}' on a context ({1}) that cannot be initialized",
                             _functionName, *_root->ResultType());
        return RefTo(this);
    }
    if (!method->result) {
        diagnostics.LogError("Method {0} gives no value", _functionName);
        return RefTo(this);
    }

    for (size_t i = 0; i < _args.size(); ++i)
        _args[i] = CheckResultType(diagnostics, _args[i], method->parameters[i].storage->type);
    Use(method);
    return Checked(compilation, expectedType);
}

const Method* InvokeExpression::FindElsewhere(ExpressionCompilationContext& compilation, bool hadReceiver) {
    std::vector<const Type*> arguments = ArgumentTypes();
    if (const Method* method = FindDelegate(compilation, _root, arguments)) return method;

    arguments.insert(arguments.begin(), _root->ResultType());
    if (const Method* method =
            FindExtensionMethod(compilation.InspectionRegistry.GlobalContexts(), _functionName, arguments)) {
        _args.insert(_args.begin(), std::exchange(_root, New<StaticContextExpression>(method->declaringType)));
        return method;
    }
    arguments.erase(arguments.begin());
    return hadReceiver ? nullptr : FindGlobal(compilation, arguments);
}

const Method* InvokeExpression::FindGlobal(ExpressionCompilationContext& compilation,
                                           const std::vector<const Type*>& arguments) {
    for (const GlobalContext& context : compilation.InspectionRegistry.GlobalContexts()) {
        if (!context.isOpen) continue;
        if (const Method* method = FindMethod(*context.type, _functionName, arguments)) {
            const Ref<Expression> receiver = context.RootOf(method->isStatic);
            _root = receiver ? receiver : context.RootOf(true); // which can't be: the caller reports it
            return method;
        }
        if (const Method* method = FindDelegate(compilation, context.Root(), arguments)) return method;
    }
    return nullptr;
}

const Method* InvokeExpression::FindDelegate(ExpressionCompilationContext& compilation,
                                             const Ref<Expression>& receiver,
                                             const std::vector<const Type*>& arguments) {
    const FoundMember member = FindMember(*receiver->ResultType(), _functionName);
    if (!member || !member.Invoke() || !Accepts(*member.Invoke(), arguments)) return nullptr;
    if (!member.IsStatic() && receiver.As<StaticContextExpression>()) {
        compilation.Diagnostics.LogError(
            "Unable to access non-static member '{0}' on a context ({1}) that cannot be initialized", _functionName,
            *receiver->ResultType());
        return nullptr;
    }
    _root = InspectExpression::CreateCompiled(receiver, _functionName, member, _nullConditional,
                                              compilation.InspectionRegistry);
    _functionName = "Invoke";
    return member.Invoke();
}

void InvokeExpression::Bind(Binding& binding) {
    if (_root) _root->CompileRuntime(binding);
    CompileRuntime(_args, binding);
    Use(_root ? FindOnReceiver() : nullptr);
}

void InvokeExpression::Use(const Method* method) {
    _method = method && method->result ? method : nullptr;
    _converted.clear();
    for (size_t i = 0; _method && i < _args.size(); ++i) {
        _converted.push_back(CastOperator::TryCast(_args[i], *_method->parameters[i].storage->type));
        if (!_converted.back()) _method = nullptr;
    }
    _resultType = _method ? _method->result->type : nullptr;
    _isOptional = _method && _method->result->hold == Hold::Optional;
    _holdsReceiver = std::ranges::any_of(_args, [](const Ref<Expression>& each) { return !each->IsLiteral(); });
}

ValueView InvokeExpression::Look(const ValueView& context, Value& room) const {
    if (!_method) {
        for (const Ref<Expression>& argument : _args) argument->Evaluate(context);
        RaiseUnbound(context, {_root.Get()});
    }
    Value receiverRoom;
    ValueView receiver = _root->Look(context, receiverRoom);
    if (_nullConditional && receiver.IsEmpty()) {
        room = _method->result->hold == Hold::Optional ? Value() : _method->result->type->Zero();
        return room.IsEmpty() ? ValueView() : ValueView(room);
    }
    // An argument may change what the receiver lies in; records are called on a copy, as they always are.
    if ((_holdsReceiver || !_method->declaringType->IsHeldByRef()) && !receiver.IsEmpty()) {
        receiverRoom = Value(receiver);
        receiver = Place(receiverRoom);
    }

    constexpr size_t cOnStack = 4;
    std::array<Value, cOnStack> few;
    std::vector<Value> many(_converted.size() > cOnStack ? _converted.size() : 0);
    Value* arguments = many.empty() ? few.data() : many.data();
    for (size_t i = 0; i < _converted.size(); ++i) arguments[i] = _converted[i]->Evaluate(context);

    void* self = _method->isStatic ? nullptr : const_cast<void*>(SeenAs(*_method->declaringType, receiver));
    room = _method->call(_method->function, self, arguments);
    return room;
}

} // namespace Qz::Express
