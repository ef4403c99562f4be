#include "runtime/types/Describe.h"

namespace Qz {

namespace {

// The offset of a base class or interface in the objects of a type. Each thread caches these offsets in a hash table.
// Each slot of the table holds two offsets, so that two offsets that are needed alternately don't keep replacing each
// other.
struct CachedOffset {
    const Type* held = nullptr;
    const Type* wanted = nullptr;
    ptrdiff_t offset = 0;
};
constexpr size_t cCacheSlots = 256;
thread_local std::array<CachedOffset, 2> tCachedOffsets[cCacheSlots];

} // namespace

const void* PointerAs(const Type& type, const ValueView& instance) {
    const Type& held = instance.GetType();
    if (&held == &type) return instance.Address();
    const auto mixed = reinterpret_cast<uintptr_t>(&held) / sizeof(Type) + reinterpret_cast<uintptr_t>(&type) / 64;
    auto& [known, older] = tCachedOffsets[mixed % cCacheSlots];
    const auto* address = static_cast<const std::byte*>(instance.Address());
    if (known.held == &held && known.wanted == &type) return address + known.offset;
    if (older.held == &held && older.wanted == &type) return address + older.offset;

    if (!type.IsHeldByRef() || !held.IsHeldByRef()) {
        if (!held.IsA(type)) RaiseWrongType(held, type);
        return address;
    }
    const void* seen = type.Seed().fromObject(static_cast<Object*>(const_cast<void*>(instance.Address())));
    if (!seen) RaiseWrongType(held, type);
    older = std::exchange(known, {&held, &type, static_cast<const std::byte*>(seen) - address});
    return seen;
}

const void* Field::AddressIn(const ValueView& instance) const {
    return static_cast<const std::byte*>(PointerAs(*declaringType, instance)) + offset;
}

Value Method::Invoke(const Place& instance, std::span<Value> arguments) const {
    void* target = isStatic ? nullptr : const_cast<void*>(PointerAs(*declaringType, instance));
    if (arguments.size() == parameters.size()) return call(function, target, arguments.data());
    if (arguments.size() > parameters.size() || !parameters[arguments.size()].defaultValue)
        throw ArgumentException(declaringType->FullName() + "." + name + " takes " + std::to_string(parameters.size()) +
                                " arguments, not " + std::to_string(arguments.size()) + ".");
    std::vector<Value> all(arguments.begin(), arguments.end());
    for (size_t i = arguments.size(); i < parameters.size(); ++i) all.push_back(*parameters[i].defaultValue);
    Value returned = call(function, target, all.data());
    std::move(all.begin(), all.begin() + static_cast<ptrdiff_t>(arguments.size()), arguments.begin());
    return returned;
}

Method& Method::Defaults(std::initializer_list<Value> values) {
    if (values.size() > parameters.size()) throw ArgumentException("More defaults than parameters: " + name);
    auto parameter = parameters.end() - static_cast<ptrdiff_t>(values.size());
    for (const Value& value : values) (parameter++)->defaultValue = value;
    return *this;
}

void Property::Write(const Place& instance, const Value& value, std::span<const Value> indexes) const {
    if (!setter) throw NotSupportedException(declaringType->FullName() + "." + name + " can't be written.");
    std::vector<Value> arguments(indexes.begin(), indexes.end());
    arguments.push_back(value);
    setter->Invoke(instance, arguments);
}

namespace Detail {

uint32_t OffsetOf(const void* memberPointer) noexcept {
    // On all supported platforms, a pointer to a data member is stored as the member's offset.
    ptrdiff_t offset;
    std::memcpy(&offset, memberPointer, sizeof offset);
    return static_cast<uint32_t>(offset);
}

Method MakeMethod(const MethodForm& form, const void* function, size_t size) {
    Method method;
    for (const ParameterForm& parameter : form.parameters)
        method.parameters.push_back({.storage = parameter.storage, .isByReference = parameter.isByReference});
    method.result = form.result;
    method.isStatic = form.isStatic;
    method.call = form.call;
    method.getAddress = form.getAddress;
    method.compute = form.compute;
    if (form.invoke) method.invoke = form.invoke();
    std::memcpy(method.function.pointer.data(), function, size);
    return method;
}

Method MakeInvoke(Method invoke, const Type& delegate) {
    invoke.name = "Invoke";
    invoke.declaringType = &delegate;
    return invoke;
}

static void NameMethod(Method& method, const Type* declaringType, std::string name,
                       std::vector<std::string> parameters = {}) {
    method.name = std::move(name);
    method.declaringType = declaringType;
    if (parameters.empty()) return;
    if (parameters.size() != method.parameters.size())
        throw ArgumentException(method.name + " has " + std::to_string(method.parameters.size()) + " parameters, but " +
                                std::to_string(parameters.size()) + " names are described.");
    for (size_t i = 0; i < parameters.size(); ++i) method.parameters[i].name = std::move(parameters[i]);
}

} // namespace Detail

Field& TypeDescription::Field(std::string name, const Storage& storage, size_t offset) {
    Qz::Field& field = _info.fields.emplace_back();
    field.name = std::move(name);
    field.declaringType = _info.self;
    field.storage = &storage;
    field.offset = static_cast<uint32_t>(offset);
    return field;
}
void TypeDescription::AddInjected(const Storage& storage, size_t offset, bool isOptional) {
    InjectedField& field = _info.injectedFields.emplace_back();
    field.declaringType = _info.self;
    field.storage = &storage;
    field.offset = static_cast<uint32_t>(offset);
    field.isOptional = isOptional;
}
Method& TypeDescription::AddMethod(Qz::Method method, std::string name, std::vector<std::string> parameters) {
    Detail::NameMethod(method, _info.self, std::move(name), std::move(parameters));
    return _info.methods.emplace_back(std::move(method));
}
Property& TypeDescription::AddProperty(std::string name, Qz::Method getter) {
    Detail::NameMethod(getter, _info.self, "get_" + name);
    Qz::Property& property = _info.properties.emplace_back();
    property.name = std::move(name);
    property.declaringType = _info.self;
    property.getter = std::move(getter);
    return property;
}
Property& TypeDescription::AddSetter(Qz::Property& property, Qz::Method setter) {
    Detail::NameMethod(setter, _info.self, "set_" + property.name);
    property.setter = std::move(setter);
    return property;
}
Constructor& TypeDescription::AddConstructor(Qz::Method factory, std::vector<std::string> parameters) {
    Detail::NameMethod(factory, _info.self, ".ctor", std::move(parameters));
    return _info.constructors.emplace_back(Qz::Constructor{std::move(factory)});
}
Conversion& TypeDescription::AddConversion(Qz::Method function, bool isImplicit) {
    Detail::NameMethod(function, _info.self, isImplicit ? "op_Implicit" : "op_Explicit");
    return _info.conversions.emplace_back(Qz::Conversion{std::move(function), isImplicit});
}
TypeDescription& TypeDescription::AddEnumerator(std::string name, int64_t value) {
    _info.enumerators.push_back({{std::move(name), _info.self}, value});
    return *this;
}
TypeDescription& TypeDescription::Name(std::string name) {
    _info.name = std::move(name);
    return *this;
}
TypeDescription& TypeDescription::Namespace(std::string name) {
    _info.nameSpace = std::move(name);
    return *this;
}
TypeDescription& TypeDescription::Flags() {
    _info.isFlags = true;
    return *this;
}

} // namespace Qz
