#include "toolkit/reflection/MemberReference.h"

#include "core/reflection/Methods.h"
#include "core/reflection/TypeHelpers.h"

namespace Qz::Core {

namespace {

using namespace TypeExtensions;

// Methods with by-reference parameters don't match, because their output values would be lost.
bool TakesParams(const Method& method, std::span<const Value> params) {
    if (params.size() > method.parameters.size()) return false;
    for (size_t i = 0; i < method.parameters.size(); ++i) {
        const Parameter& parameter = method.parameters[i];
        if (parameter.isByReference) return false;
        if (i >= params.size()) return parameter.defaultValue.has_value();
        if (params[i].IsEmpty() ? !TypeHelpers::IsAssignableFromNull(*parameter.storage)
                                : !TypeHelpers::IsAssignableFrom(*parameter.storage->type, params[i].GetType()))
            return false;
    }
    return true;
}

const Method* FindOverload(const std::vector<const Method*>& methods, std::span<const Value> params) {
    for (const Method* method : methods)
        if (TakesParams(*method, params)) return method;
    throw InvalidCastException("Invalid parameters for MemberReference!");
}

} // namespace

std::optional<MemberReference> MemberReference::TryFind(const Type& type, Value target, std::string_view name,
                                                        std::vector<Value> params) {
    if (name.empty()) throw ArgumentException("memberName");
    const bool hasTarget = !target.IsEmpty(); // without a target, only static members are accessible
    const Field* field = hasTarget ? type.FindField(name) : nullptr;
    const Property* property = type.FindProperty(name);
    if (property && !hasTarget && !property->getter.isStatic) property = nullptr;
    std::vector<const Method*> methods = GetAllMethods(type, name);
    if (!hasTarget) std::erase_if(methods, [](const Method* method) { return !method->isStatic; });

    MemberReference found;
    if (field) {
        found._info = found._field = field;
    } else if (property) {
        found._info = found._property = property;
        found._getter = &property->getter;
        if (found._getter->parameters.empty()) params.clear(); // only an indexer takes parameters
    } else if (!methods.empty()) {
        found._info = found._getter = FindOverload(methods, params);
    } else {
        return std::nullopt;
    }
    found._target = std::move(target);
    found._params = std::move(params);
    return found;
}

MemberReference MemberReference::Require(std::optional<MemberReference> reference) {
    if (!reference) throw ArgumentNullException("info");
    return std::move(*reference);
}

std::optional<MemberReference> MemberReference::TryCreate(Value target, std::string_view memberName,
                                                          std::vector<Value> params) {
    if (target.IsEmpty()) throw ArgumentException("target");
    const Type& type = target.GetType();
    return TryFind(type, std::move(target), memberName, std::move(params));
}

MemberReference MemberReference::Create(Value target, std::string_view memberName, std::vector<Value> params) {
    return Require(TryCreate(std::move(target), memberName, std::move(params)));
}

const Type* MemberReference::GetType() const noexcept {
    if (_field) return &_field->GetType();
    return _getter ? &ResultOf(*_getter) : nullptr;
}

Value MemberReference::GetValue() {
    if (!CanRead()) throw NotSupportedException("MemberReference is not readable.");
    if (_field) return _field->Read(_target);
    std::vector<Value> params = _params;
    return _getter->Invoke(_target, params);
}

void MemberReference::SetValue(const Value& value) {
    if (!CanWrite()) throw NotSupportedException("MemberReference is not writable.");
    try {
        if (_field)
            _field->Write(_target, value);
        else
            _property->Write(_target, value, _params);
    } catch (...) {
        throw Exception("Failed to set MemberRef " + _info->name + " (" + std::string(GetType()->Name()) + ") to " +
                            value.ToString(),
                        std::current_exception());
    }
}

void MemberReference::RequireType(const Type& type) const {
    if (!GetType() || !TypeHelpers::IsAssignableFrom(type, *GetType())) throw ArgumentException("Incorrect Type!");
}

} // namespace Qz::Core
