#include "expressions/members/MethodLookup.h"

#include "core/reflection/TypeHelpers.h"

namespace Qz::Express {

using namespace Core::TypeExtensions;

namespace {

constexpr int32_t cTooFar = 1'000'000;

// From narrow to wide.
constexpr const Type* cNumbers[] = {&TypeOf<int8_t>(),   &TypeOf<uint8_t>(), &TypeOf<char16_t>(), &TypeOf<int16_t>(),
                                    &TypeOf<uint16_t>(), &TypeOf<int32_t>(), &TypeOf<uint32_t>(), &TypeOf<int64_t>(),
                                    &TypeOf<uint64_t>(), &TypeOf<float>(),   &TypeOf<double>()};

int32_t Distance(const Type& argument, const Type& parameter) {
    if (&argument == &parameter) return 0;
    if (!TypeHelpers::AcceptsAsItIs(parameter, argument)) return cTooFar;
    if (&parameter == &TypeOf<Object>()) return 1'000;
    if (const auto number = std::ranges::find(cNumbers, &argument); number != std::end(cNumbers))
        return static_cast<int32_t>(std::ranges::find(cNumbers, &parameter) - number);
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
            if (method.name != name || (isExtension && !method.FindMarkup<Core::ExtensionMethod>())) continue;
            if (const int32_t own = Distance(arguments, method); own < distance) best = &method, distance = own;
        }
    }
    void ConsiderAll(const Type& type) {
        for (const Type* at = &type; at; at = at->Base()) Consider(*at);
        for (const Type* at = &type; at; at = at->Base())
            for (const Type* interface : at->Interfaces()) ConsiderAll(*interface);
    }
    ConcreteMethod Chosen() const { return {best, best ? &Core::ResultOf(*best) : nullptr}; }
};

} // namespace

bool Accepts(const Method& method, ArgumentTypes arguments) { return Distance(arguments, method) != cTooFar; }

ConcreteMethod FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments) {
    Choice choice{name, arguments};
    choice.ConsiderAll(type);
    return choice.best ? choice.Chosen() : Core::GetGenericMethod(type, name, arguments);
}

ConcreteMethod FindExtensionMethod(std::span<const ConfiguredContext> contexts, std::string_view name,
                                   ArgumentTypes arguments) {
    for (const ConfiguredContext& context : contexts) {
        if (context.hasInstance) continue;
        Choice choice{name, arguments, true};
        choice.Consider(*context.type);
        if (choice.best) return choice.Chosen();
        if (const auto generic = Core::GetExtensionsMethod(*arguments[0], *context.type, name, arguments.subspan(1));
            generic.method)
            return generic;
    }
    return {};
}

} // namespace Qz::Express
