#include "expressions/members/MethodLookup.h"

#include "expressions/Conversions.h"
#include "runtime/types/Describe.h"

namespace Qz::Express {

QZ_RECORD(GenericOverload)
QZ_RECORD(ExtensionMethod)

namespace {

constexpr int32_t cTooFar = 1'000'000;

// From narrow to wide; each goes into those behind it that can hold all of its values.
constexpr const Type* cNumbers[] = {&TypeOf<int8_t>(),   &TypeOf<uint8_t>(),  &TypeOf<char16_t>(), &TypeOf<int16_t>(),
                                    &TypeOf<uint16_t>(), &TypeOf<int32_t>(),  &TypeOf<uint32_t>(), &TypeOf<int64_t>(),
                                    &TypeOf<uint64_t>(), &TypeOf<float>(),    &TypeOf<double>()};

int32_t DistanceBetweenNumbers(const Type& argument, const Type& parameter) {
    const auto from = std::ranges::find(cNumbers, &argument);
    const auto to = std::ranges::find(cNumbers, &parameter);
    if (from == std::end(cNumbers) || to == std::end(cNumbers) || !CanConvertTo(argument, parameter)) return cTooFar;
    return static_cast<int32_t>(to - from);
}

int32_t Distance(const Type& argument, const Type& parameter) {
    if (&argument == &parameter) return 0;
    if (&parameter == &TypeOf<Object>()) return 1'000;
    if (!argument.IsA(parameter)) return DistanceBetweenNumbers(argument, parameter);
    int32_t steps = 1;
    for (const Type* base = argument.Base(); base && base->IsA(parameter); base = base->Base()) ++steps;
    return steps;
}

int32_t Distance(ArgumentTypes arguments, const Method& method) {
    if (method.parameters.size() != arguments.size()) return cTooFar;
    int32_t distance = 0;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const Parameter& parameter = method.parameters[i];
        const int32_t own = parameter.isByReference ? cTooFar : Distance(*arguments[i], *parameter.storage->type);
        if (own == cTooFar) return cTooFar;
        distance += own;
    }
    return distance;
}

struct Choice {
    std::string_view name;
    ArgumentTypes arguments;
    bool isExtension = false;
    const Method* best = nullptr;
    int32_t distance = cTooFar;

    void Consider(const Type& type) {
        for (const Method& method : type.Methods()) {
            if (method.name != name || (isExtension && !method.FindMarkup<ExtensionMethod>())) continue;
            int32_t own = Distance(arguments, method);
            if (own != cTooFar && method.FindMarkup<GenericOverload>()) own += cTooFar / 2;
            if (own < distance) best = &method, distance = own;
        }
    }
    // What a derived type says about a name counts before what its bases say, if both fit equally well.
    void ConsiderAll(const Type& type) {
        for (const Type* at = &type; at; at = at->Base()) Consider(*at);
        for (const Type* at = &type; at; at = at->Base())
            for (const Type* interface : at->Interfaces()) ConsiderAll(*interface);
    }
};

} // namespace

bool Accepts(const Method& method, ArgumentTypes arguments) { return Distance(arguments, method) != cTooFar; }

const Method* FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments) {
    Choice choice{name, arguments};
    choice.ConsiderAll(type);
    return choice.best;
}

const Method* FindExtensionMethod(std::span<const GlobalContext> contexts, std::string_view name,
                                  ArgumentTypes arguments) {
    for (const GlobalContext& context : contexts) {
        if (context.hasInstance) continue;
        Choice choice{name, arguments, true};
        choice.Consider(*context.type);
        if (choice.best) return choice.best;
    }
    return nullptr;
}

} // namespace Qz::Express
