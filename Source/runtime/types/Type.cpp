#include "runtime/types/Describe.h"
#include "runtime/types/PlatformNames.h"

#include <memory>
#include <mutex>

namespace Qz {

namespace {

// Splits a name at the last "::" outside of brackets: "Qz::Pair<int>::Part" becomes "Qz::Pair<int>" and "Part".
std::pair<std::string_view, std::string_view> SplitLast(std::string_view signature) {
    int depth = 0;
    for (size_t i = signature.size(); i-- > 0;) {
        char c = signature[i];
        if (c == '>' || c == ')') ++depth;
        if (c == '<' || c == '(') --depth;
        if (depth == 0 && c == ':') return {signature.substr(0, i - 1), signature.substr(i + 1)};
    }
    return {{}, signature};
}

std::string_view WithoutArguments(std::string_view signature) {
    int depth = 0;
    for (size_t i = signature.size(); i-- > 0;) {
        if (signature[i] == '>') ++depth;
        if (signature[i] == '<' && --depth == 0) return signature.substr(0, i);
        if (depth == 0) break;
    }
    return signature;
}

std::string ReplaceColonsWithDots(std::string_view scope) {
    std::string text;
    for (size_t i = 0; i < scope.size(); ++i) {
        if (scope[i] == ':') {
            text += '.';
            ++i;
        } else {
            text += scope[i];
        }
    }
    return text;
}

void SetDelegateName(const TypeSeed& seed, TypeInfo& info) {
    info.nameSpace = "System";
    info.name = seed.signature.find("Delegate<void ") != std::string_view::npos ? "Action" : "Func";
}

void SetNameFromSignature(const TypeSeed& seed, TypeInfo& info) {
    std::string_view plain = WithoutArguments(seed.signature);
    if (const PlatformName* known = FindPlatformName(plain)) {
        info.nameSpace = known->nameSpace;
        info.name = known->name;
    } else if (seed.kind == TypeKind::Delegate) {
        SetDelegateName(seed, info);
    } else {
        auto [scope, name] = SplitLast(plain);
        info.nameSpace = ReplaceColonsWithDots(scope);
        info.name = name;
        if (seed.definition && info.name.ends_with("Of")) info.name.resize(info.name.size() - 2);
    }
    if (!seed.arguments.empty()) info.name += '`' + std::to_string(seed.arguments.size());
}

// Returns the name that a generic argument or an array element has in stored data and content. A weak reference has the
// name of a wrapper type. So does an optional value if its type can't be null: "System.Nullable`1<System.Int32>".
std::string NameAsHeld(const Type& type, Hold hold) {
    if (hold == Hold::Weakly) return "Qz.Serialization.WeakSerializedRef`1<" + type.FullName() + '>';
    const bool canBeNull = type.IsHeldByRef() || type.ElementType() || type.Kind() == TypeKind::Collection ||
                           type.Kind() == TypeKind::Delegate || &type == &TypeOf<std::string>();
    if (hold == Hold::Optional && !canBeNull) return "System.Nullable`1<" + type.FullName() + '>';
    return type.FullName();
}

std::string FullNameOf(const Type& type, const TypeInfo& info) {
    if (type.Kind() == TypeKind::Array) return NameAsHeld(*type.ElementType(), type.Seed().elementHold) + "[]";
    if (type.IsGeneric() && !type.IsGenericDefinition()) {
        std::string text = type.GenericDefinition()->FullName() + '<';
        for (size_t i = 0; i < type.GenericArguments().size(); ++i)
            text += (i ? ", " : "") + NameAsHeld(*type.GenericArguments()[i], type.Seed().argumentHolds[i]);
        return text + '>';
    }
    if (info.declaringType) return info.declaringType->FullName() + '+' + info.name;
    return info.nameSpace.empty() ? info.name : info.nameSpace + '.' + info.name;
}

std::recursive_mutex sBuildMutex;

// Searches the type and its bases. Members of derived types hide members of their bases.
template<class M>
const M* FindNamed(const Type* type, std::span<const M> (Type::*members)() const, std::string_view name) {
    for (; type; type = type->Base())
        for (const M& member : (type->*members)())
            if (member.name == name) return &member;
    return nullptr;
}

// Returns a zero value. Arrays and lists get `count` elements.
Value MakeValue(const Storage& storage, size_t count) {
    if (!storage.construct) throw NotSupportedException(storage.type->FullName() + " has no zero value.");
    std::unique_ptr<void, void (*)(void*)> memory(::operator new(storage.size),
                                                  [](void* at) { ::operator delete(at); });
    storage.construct(memory.get());
    std::unique_ptr<void, void (*)(void*) noexcept> value(memory.get(), storage.destroy);
    if (count) storage.resize(memory.get(), count);
    return storage.read(memory.get());
}

} // namespace

const TypeInfo& Type::Build() const {
    std::lock_guard lock(sBuildMutex);
    if (const TypeInfo* built = _info.load(std::memory_order_relaxed)) return *built;

    auto info = std::make_unique<TypeInfo>();
    info->self = this;
    SetNameFromSignature(*_seed, *info);
    if (Kind() == TypeKind::Class && this != &TypeOf<Object>()) info->base = &TypeOf<Object>();
    TypeDescription description(*info);
    if (_seed->describe) _seed->describe(description);
    if (info->declaringType) info->nameSpace = info->declaringType->Namespace();
    info->fullName = FullNameOf(*this, *info);
    const TypeInfo* kept = info.release(); // types are never destroyed
    _info.store(kept, std::memory_order_release);
    return *kept;
}

std::string_view Type::Name() const { return Info().name; }
std::string_view Type::Namespace() const { return Info().nameSpace; }
const std::string& Type::FullName() const { return Info().fullName; }
const Type* Type::DeclaringType() const { return Info().declaringType; }
const Type* Type::Base() const { return Info().base; }
std::span<const Type* const> Type::Interfaces() const { return Info().interfaces; }
std::span<const Enumerator> Type::Enumerators() const { return Info().enumerators; }
bool Type::IsFlags() const { return Info().isFlags; }
std::span<const Field> Type::Fields() const { return Info().fields; }
std::span<const InjectedField> Type::InjectedFields() const { return Info().injectedFields; }
std::span<const Property> Type::Properties() const { return Info().properties; }
std::span<const Method> Type::Methods() const { return Info().methods; }
std::span<const Constructor> Type::Constructors() const { return Info().constructors; }
std::span<const Conversion> Type::Conversions() const { return Info().conversions; }
std::span<const Value> Type::Markup() const { return Info().markup; }

const Field* Type::FindField(std::string_view name) const { return FindNamed(this, &Type::Fields, name); }
const Property* Type::FindProperty(std::string_view name) const { return FindNamed(this, &Type::Properties, name); }
const Method* Type::FindMethod(std::string_view name) const { return FindNamed(this, &Type::Methods, name); }

bool Type::IsA(const Type& other) const {
    if (this == &other) return true;
    if (!IsHeldByRef()) return Base() && Base()->IsA(other);
    if (&other == &TypeOf<Object>()) return true;
    for (const Type* interface : Interfaces())
        if (interface->IsA(other)) return true;
    return Base() && Base()->IsA(other);
}

Value Type::New() const {
    if (_seed->storage) return Zero();
    for (const Constructor& constructor : Constructors())
        if (constructor.parameters.empty() || constructor.parameters[0].defaultValue) return constructor.Invoke();
    throw NotSupportedException(FullName() + " describes no constructor without parameters.");
}

Value Type::Zero() const {
    const Storage* storage = _seed->storage;
    return storage ? MakeValue(*storage, 0) : Value();
}

Value Type::NewSized(int32_t count) const {
    const Storage* storage = _seed->storage;
    if (!storage || !storage->resize)
        throw NotSupportedException(FullName() + " can't be made with a number of elements.");
    if (count < 0) throw ArgumentOutOfRangeException("count");
    return MakeValue(*storage, static_cast<size_t>(count));
}

namespace Detail {

// Returns the names of the flags in `value`, separated by commas. Returns an empty string if a bit has no name.
static std::string NamesOfBits(const Type& type, int64_t value) {
    std::string names;
    for (const Enumerator& enumerator : type.Enumerators()) {
        if (enumerator.value == 0 || (value & enumerator.value) != enumerator.value) continue;
        value &= ~enumerator.value;
        names += (names.empty() ? "" : ", ") + enumerator.name;
    }
    return value == 0 ? names : std::string();
}

void AppendEnumerator(std::string& out, const Type& type, int64_t value, std::string_view spec,
                      const Culture& culture) {
    if (spec.empty() || spec == "G" || spec == "g") {
        for (const Enumerator& enumerator : type.Enumerators())
            if (enumerator.value == value) {
                out += enumerator.name;
                return;
            }
        if (std::string names = type.IsFlags() ? NamesOfBits(type, value) : std::string(); !names.empty()) {
            out += names;
            return;
        }
    }
    AppendText(out, value, spec, culture);
}

} // namespace Detail

} // namespace Qz
