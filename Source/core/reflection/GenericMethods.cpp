#include "core/reflection/GenericMethods.h"

#include "core/reflection/TypeHelpers.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Types.h"

#include <algorithm>

namespace Qz::Core {

using namespace TypeExtensions;

namespace {

// Maps Params to the types that replace them, as far as the arguments have determined them.
using TypeArguments = Dictionary<const Type*, const Type*>;

// Returns the first instantiation of the generic type `definition` among `type`, its interfaces and its bases.
const Type* FindInstantiation(const Type& definition, const Type& type) {
    if (type.GenericDefinition() == &definition) return &type;
    for (const Type* interface : type.Interfaces())
        if (const Type* found = FindInstantiation(definition, *interface)) return found;
    return type.Base() ? FindInstantiation(definition, *type.Base()) : nullptr;
}

bool TryMatchType(TypeArguments& known, const Type& target, const Type& source, bool allowImplicit) {
    if (target.Kind() == TypeKind::GenericParameter) {
        known.TryAdd(&target, &source);
        return known.At(&target) == &source;
    }
    if (allowImplicit ? TypeHelpers::CanConvertTo(&source, &target) : TypeHelpers::IsAssignableFrom(target, source))
        return true;
    const Type* instantiation = target.IsGeneric() ? FindInstantiation(*target.GenericDefinition(), source) : nullptr;
    if (!instantiation) return false;
    for (size_t i = 0; i < target.GenericArguments().size(); ++i)
        if (!TryMatchType(known, *target.GenericArguments()[i], *instantiation->GenericArguments()[i], allowImplicit))
            return false;
    return true;
}

// Returns false for types that hold a generic argument as an optional or weak reference, because GenericArguments() is
// the same for std::vector<std::optional<int32_t>> and std::vector<int32_t>.
bool HasPlainArguments(const Type& type) {
    return std::ranges::none_of(type.Seed().argumentHolds,
                                [](Hold hold) { return hold == Hold::Optional || hold == Hold::Weakly; });
}

// Returns `type` with its Params replaced. Returns null if a Param is unknown, or if the program has no such type.
const Type* ReplaceParams(const Type& type, const TypeArguments& known) {
    if (type.Kind() == TypeKind::GenericParameter) {
        const Type* const* argument = known.Find(&type);
        return argument ? *argument : nullptr;
    }
    if (type.Kind() == TypeKind::Array) {
        const Type* element = ReplaceParams(*type.ElementType(), known);
        return element && element != type.ElementType() ? Types::FindArray(*element) : element ? &type : nullptr;
    }
    std::vector<const Type*> arguments;
    for (const Type* argument : type.GenericArguments()) arguments.push_back(ReplaceParams(*argument, known));
    auto hasThese = [&](const Type& each) {
        return std::equal(arguments.begin(), arguments.end(), each.GenericArguments().begin(),
                          each.GenericArguments().end());
    };
    if (hasThese(type)) return &type;
    for (const Type* each : Types::All())
        if (each->GenericDefinition() == type.GenericDefinition() && hasThese(*each) && HasPlainArguments(*each))
            return each;
    return nullptr;
}

ConcreteMethod MatchMethod(const Method& method, ArgumentTypes arguments, bool allowImplicit) {
    if (method.parameters.size() != arguments.size()) return {};
    TypeArguments known;
    for (size_t i = 0; i < arguments.size(); ++i)
        if (!TryMatchType(known, *method.parameters[i].storage->type, *arguments[i], allowImplicit)) return {};
    const Type* result = known.IsEmpty() ? nullptr : ReplaceParams(ResultOf(method), known);
    return result ? ConcreteMethod{&method, result} : ConcreteMethod();
}

ConcreteMethod FindGeneric(std::span<const Method* const> methods, ArgumentTypes arguments) {
    for (const bool allowImplicit : {false, true})
        for (const Method* method : methods)
            if (ConcreteMethod found = MatchMethod(*method, arguments, allowImplicit); found.method) return found;
    return {};
}

ConcreteMethod FindAmong(std::span<const Method* const> methods, ArgumentTypes arguments) {
    const Method* method = FindNearest(methods, arguments);
    return method ? ConcreteMethod{method, &ResultOf(*method)} : FindGeneric(methods, arguments);
}

} // namespace

ConcreteMethod GetGenericMethod(const Type& type, std::string_view name, ArgumentTypes arguments) {
    return FindGeneric(GetAllMethods(type, name), arguments);
}

ConcreteMethod FindConcreteMethod(const Type& type, std::string_view name, ArgumentTypes arguments) {
    return FindAmong(GetAllMethods(type, name), arguments);
}

ConcreteMethod GetExtensionsMethod(const Type& extendedType, const Type& provider, std::string_view name,
                                   ArgumentTypes parameters) {
    std::vector<const Method*> methods = GetAllMethods(provider, name);
    std::erase_if(methods, [](const Method* method) { return !method->FindMarkup<ExtensionMethod>(); });
    std::vector<const Type*> arguments{&extendedType};
    arguments.insert(arguments.end(), parameters.begin(), parameters.end());
    return FindAmong(methods, arguments);
}

} // namespace Qz::Core
