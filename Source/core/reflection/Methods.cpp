#include "core/reflection/Methods.h"

#include "core/conversion/TypeUtil.h"
#include "core/reflection/TypeHelpers.h"

namespace Qz::Core {

using namespace TypeExtensions;

namespace {

bool TakesAll(const Method& method, std::span<const Type* const> arguments) {
    return std::equal(arguments.begin(), arguments.end(), method.parameters.begin(), method.parameters.end(),
                      [](const Type* argument, const Parameter& parameter) {
                          return TypeHelpers::AcceptsAsItIs(*parameter.storage->type, *argument);
                      });
}

// Whether whatever `method` takes could be given to `other` too.
bool IsAtLeastAsSpecial(const Method& method, const Method& other) {
    for (size_t i = 0; i < method.parameters.size(); ++i)
        if (!TypeHelpers::AcceptsAsItIs(*other.parameters[i].storage->type, *method.parameters[i].storage->type))
            return false;
    return true;
}

bool Matches(const Type& wanted, const Type& given, bool exact) {
    return exact ? &wanted == &given : TypeHelpers::IsAssignableFrom(wanted, given);
}

} // namespace

std::vector<const Method*> GetMethods(const Type& type, std::string_view name) {
    std::vector<const Method*> found;
    for (const Method& method : type.Methods())
        if (method.name == name) found.push_back(&method);
    for (const Method& conversion : type.Conversions())
        if (conversion.name == name) found.push_back(&conversion);
    return found;
}

std::vector<const Method*> GetAllMethods(const Type& type, std::string_view name) {
    std::vector<const Method*> found = GetMethods(type, name);
    auto add = [&](const Type& other) {
        for (const Method* method : GetAllMethods(other, name))
            if (std::find(found.begin(), found.end(), method) == found.end()) found.push_back(method);
    };
    for (const Type* interface : type.Interfaces()) add(*interface);
    if (type.Base()) add(*type.Base());
    return found;
}

const Method* FindMethod(const Type& type, std::string_view name, std::span<const Type* const> arguments) {
    std::vector<const Method*> fitting = GetAllMethods(type, name);
    std::erase_if(fitting, [&](const Method* method) { return !TakesAll(*method, arguments); });
    if (fitting.empty()) return nullptr;

    for (const Method* method : fitting)
        if (std::all_of(fitting.begin(), fitting.end(),
                        [&](const Method* other) { return IsAtLeastAsSpecial(*method, *other); }))
            return method;
    throw InvalidOperationException("Ambiguous match found: several methods " + type.FullName() + "." +
                                    std::string(name) + " take these arguments equally well.");
}

bool HasSignature(const Method& method, const Method& wanted, bool exactReturn, bool exactParameters) {
    return Matches(ResultOf(wanted), ResultOf(method), exactReturn) &&
           std::equal(method.parameters.begin(), method.parameters.end(), wanted.parameters.begin(),
                      wanted.parameters.end(), [&](const Parameter& parameter, const Parameter& given) {
                          return parameter.isByReference == given.isByReference &&
                                 Matches(*parameter.storage->type, *given.storage->type, exactParameters);
                      });
}

const Method* QzGetMethod(const Type& type, std::string_view name, const Method& signature) {
    for (const Method* method : GetAllMethods(type, name))
        if (HasSignature(*method, signature)) return method;
    return nullptr;
}

Value Invoke(const Method& method, const Place& instance, std::span<Value> arguments) {
    const size_t count = std::min(arguments.size(), method.parameters.size());
    for (size_t i = 0; i < count; ++i) {
        const Parameter& parameter = method.parameters[i];
        if (arguments[i].IsEmpty() || parameter.isByReference) continue;
        const TypeConversion conversion =
            TypeUtil::FindConversion(ConversionParams::Implicit, arguments[i].GetType(), *parameter.storage->type);
        if (conversion.kind != ConversionParams::None) arguments[i] = conversion.Convert(arguments[i]);
    }
    return method.Invoke(instance, arguments);
}

} // namespace Qz::Core
