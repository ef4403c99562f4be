#include "expressions/nodes/InspectExpression.h"

#include "expressions/members/ContextSearch.h"
#include "expressions/nodes/ContextExpressions.h"
#include "serialization/Markup.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Express {

using namespace Serialization;

void InspectionPath::Step::Describe(DescriptionOf<Step>& type) {
    type.Inside<InspectionPath>().Mark(SerializedType());
    type.Field("Index", &Step::Index).Mark(SerializedField());
    type.Field("NullConditional", &Step::NullConditional).Mark(SerializedField());
}
QZ_SERIALIZED_RECORD(InspectionPath, _path)

void InspectExpression::Describe(DescriptionOf<InspectExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_typeID", &InspectExpression::_typeID).Mark(SerializedField());
    type.Field("_root", &InspectExpression::_root).Mark(SerializedField());
    type.Field("_inspectionPath", &InspectExpression::_inspectionPath).Mark(SerializedField());
}

Ref<InspectExpression> InspectExpression::CreateCompiled(const Ref<Expression>& root, const std::string& name,
                                                         const FoundMember& member, bool nullConditional,
                                                         InspectionTableRegistry& registry) {
    Ref<InspectExpression> result = root.As<InspectExpression>();
    if (!result) {
        result = New<InspectExpression>();
        result->_root = root;
        result->_resultType = root->ResultType();
    }
    result->Add(name, member, nullConditional, registry);
    return result;
}

void InspectExpression::Add(const std::string& name, const FoundMember& member, bool nullConditional,
                            InspectionTableRegistry& registry) {
    const int32_t index = registry.GetOrCreateTable(*_resultType).GetOrAddIndex(name, member);
    _inspectionPath._path.push_back({index, nullConditional});
    _members.Add(member, nullConditional);
    _startsAtContext = &_root->GetType() == &TypeOf<ContextExpression>();
    _typeID = TypeRegistry::IdOf(*_root->ResultType());
    _resultType = &member.GetType();
    _isOptional = member.GetStorage().hold == Hold::Optional;
}

Ref<Expression> InspectExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    if (_key.empty()) return CheckResultType(compilation, expectedType); // already compiled

    // Collects the names of the chain in order. `start` is the node before the first name, or null if the chain begins
    // with a name.
    std::vector<const InspectExpression*> chain;
    Ref<Expression> start = RefTo<Expression>(this);
    for (const InspectExpression* node = this; node && !node->_key.empty();) {
        chain.insert(chain.begin(), node);
        start = node->_root;
        node = start ? dynamic_cast<const InspectExpression*>(start.Get()) : nullptr;
    }

    std::span<const InspectExpression*> names = chain;
    Ref<Expression> result =
        start ? start->CompileOffline(compilation, nullptr) : ResolveFirstNames(compilation, names);
    if (result && !result->ResultType()) {
        compilation.Diagnostics.LogError("Unable to inspect field or property '{0}' on null type", names[0]->_key);
        return RefTo(this);
    }
    for (const InspectExpression* name : names) {
        if (!result) return RefTo(this);
        result = Extend(compilation, std::move(result), name->_key, name->_nullConditional);
    }
    return result ? CheckResultType(compilation.Diagnostics, result, expectedType) : RefTo<Expression>(this);
}

// Resolves the first names of a chain to a member of the context, or to a global context. Removes the resolved names
// from `names`.
Ref<Expression> InspectExpression::ResolveFirstNames(ExpressionCompilationContext& compilation,
                                                     std::span<const InspectExpression*>& names) {
    const Type& type = compilation.ContextType;
    const std::string& first = names[0]->_key;
    if (const FoundMember member = FindMember(type, first)) {
        names = names.subspan(1);
        const Ref<Expression> root =
            member.IsStatic() ? Ref<Expression>(New<StaticContextExpression>(&type)) : New<ContextExpression>(&type);
        return CreateCompiled(root, first, member, false, compilation.InspectionRegistry);
    }

    ContextSearch search(compilation.InspectionRegistry);
    while (!names.empty()) {
        const std::string& name = names[0]->_key;
        names = names.subspan(1);
        if (search.AddName(compilation.Diagnostics, name)) return search.Result();
        if (compilation.Diagnostics.HasErrors()) return {};
        if (search.HasNoMatches()) {
            compilation.Diagnostics.LogError("Unable to resolve path '{0}' in global contexts", search.Path());
            return {};
        }
    }
    compilation.Diagnostics.LogError("Incomplete global context path '{0}' does not resolve to an instance",
                                     search.Path());
    return {};
}

Ref<Expression> InspectExpression::Extend(ExpressionCompilationContext& compilation, Ref<Expression> root,
                                          const std::string& name, bool nullConditional) {
    Diagnostics& diagnostics = compilation.Diagnostics;
    const Type& type = *root->ResultType();
    const FoundMember member = FindMember(type, name);
    if (!member) {
        diagnostics.LogError("Invalid field or property '{0}' for type '{1}'", name, type);
        return {};
    }
    const bool isStaticRoot = root.As<StaticContextExpression>() != nullptr;
    if (isStaticRoot && !member.IsStatic()) {
        diagnostics.LogError("Unable to access non-static member '{0}' on a context ({1}) that cannot be initialized",
                             name, type);
        return {};
    }
    if (!isStaticRoot && member.IsStatic()) {
        if (!root.As<ContextExpression>()) {
            diagnostics.LogError("Unable to access static member '{0}' on a non-static instance", name);
            return {};
        }
        root = New<StaticContextExpression>(&type);
    }
    return CreateCompiled(root, name, member, nullConditional, compilation.InspectionRegistry);
}

void InspectExpression::Bind(Binding& binding) {
    if (_root) _root->CompileRuntime(binding);
    const Type* type = _root ? _root->ResultType() : &binding.ContextType;
    _resultType = nullptr;
    _members = {};
    _missingMember.clear();
    if (_inspectionPath._path.empty()) throw InvalidOperationException("An expression reads a member without a name.");
    if (!type) return;

    FoundMember member;
    for (const InspectionPath::Step& step : _inspectionPath._path) {
        const std::string& name = binding.Registry.GetTable(*type).NameAt(step.Index);
        member = FindMember(*type, name);
        if (!member) {
            _missingMember = type->FullName() + "." + name;
            return;
        }
        _members.Add(member, step.NullConditional);
        type = &member.GetType();
    }
    _resultType = type;
    _startsAtContext = !_root || &_root->GetType() == &TypeOf<ContextExpression>();
    _isOptional = member.GetStorage().hold == Hold::Optional;
}

ValueView InspectExpression::EvaluateView(const Context& context, Value& scratch) const {
    if (_members.IsEmpty() || !_missingMember.empty()) {
        if (!_missingMember.empty()) throw InvalidOperationException("There is no " + _missingMember + " any more.");
        if (_root && !_root->ResultType()) RaiseUnbound(context, {_root.Get()});
        throw InvalidOperationException(GetType().FullName() + " expression has not been compiled");
    }
    if (_startsAtContext) return _members.Walk(context, scratch);
    return _members.Walk(_root->EvaluateView(context, scratch), scratch);
}

void InspectExpression::Compute(const Context& context, void* result) const {
    // The base class handles all cases that TryCompute doesn't, such as a null object on the path.
    if (_startsAtContext && _resultType && _members.TryCompute(context, result)) return;
    Expression::Compute(context, result);
}

const Method* InspectExpression::GetterOfContext() const noexcept {
    return _startsAtContext && _root && _missingMember.empty() ? _members.OnlyGetter(*_root->ResultType()) : nullptr;
}

int32_t InspectExpression::OffsetInContext() const noexcept {
    return _startsAtContext && _missingMember.empty() ? _members.OffsetInObject() : -1;
}

} // namespace Qz::Express
