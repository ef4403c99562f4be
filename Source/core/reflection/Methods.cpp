#include "core/reflection/Methods.h"

#include "core/conversion/TypeUtil.h"
#include "core/reflection/TypeHelpers.h"

namespace Qz::Core {

using namespace TypeExtensions;

namespace {

// The number types, from narrow to wide.
constexpr const Type* cNumbers[] = {&TypeOf<int8_t>(),   &TypeOf<uint8_t>(), &TypeOf<char16_t>(), &TypeOf<int16_t>(),
                                    &TypeOf<uint16_t>(), &TypeOf<int32_t>(), &TypeOf<uint32_t>(), &TypeOf<int64_t>(),
                                    &TypeOf<uint64_t>(), &TypeOf<float>(),   &TypeOf<double>()};
constexpr int32_t cStepsToObject = 1000; // greater than all other distances

// Returns the number of conversion steps from an argument to a parameter that accepts it.
int32_t CountSteps(const Type& argument, const Type& parameter) {
    if (&argument == &parameter) return 0;
    if (&parameter == &TypeOf<Object>()) return cStepsToObject;
    if (const auto number = std::ranges::find(cNumbers, &argument); number != std::end(cNumbers))
        return static_cast<int32_t>(std::ranges::find(cNumbers, &parameter) - number);
    int32_t steps = 1;
    for (const Type* base = argument.Base(); base && base->IsA(parameter); base = base->Base()) ++steps;
    return steps;
}

// Returns the total number of steps for all arguments. Empty if the method doesn't accept them.
std::optional<int32_t> CountSteps(ArgumentTypes arguments, const Method& method) {
    if (method.parameters.size() != arguments.size()) return std::nullopt;
    int32_t steps = 0;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const Parameter& parameter = method.parameters[i];
        const Type& wanted = *parameter.storage->type;
        if (parameter.isByReference || !TypeHelpers::AcceptsWithWidening(wanted, *arguments[i])) return std::nullopt;
        steps += CountSteps(*arguments[i], wanted);
    }
    return steps;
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
    if (type.Base()) add(*type.Base());
    for (const Type* interface : type.Interfaces()) add(*interface);
    return found;
}

bool Accepts(const Method& method, ArgumentTypes arguments) { return CountSteps(arguments, method).has_value(); }

const Method* FindNearest(std::span<const Method* const> methods, ArgumentTypes arguments) {
    const Method* nearest = nullptr;
    int32_t fewest = INT32_MAX;
    for (const Method* method : methods)
        if (const std::optional<int32_t> steps = CountSteps(arguments, *method); steps && *steps < fewest) {
            nearest = method;
            fewest = *steps;
        }
    return nearest;
}

const Method* FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments) {
    return FindNearest(GetAllMethods(type, name), arguments);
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
