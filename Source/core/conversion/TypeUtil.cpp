#include "core/conversion/TypeUtil.h"

#include "core/conversion/ConversionTable.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/collections/Dictionary.h"

#include <mutex>

namespace Qz::Core::TypeExtensions::TypeUtil {

namespace {

constexpr int32_t cFixedPoint = cNumberTypeCount - 1;

// The conversion operators cached through CacheMethod. They are the only mutable state in this file.
struct RegisteredOperators {
    std::mutex mutex;
    Dictionary<std::pair<const Type*, const Type*>, TypeConversion> byTypes;
};
RegisteredOperators& GetRegisteredOperators() {
    static RegisteredOperators operators;
    return operators;
}

bool Accepts(const Type& result, const Type& source) { return &result == &TypeOf<Object>() || source.IsA(result); }

int32_t ComponentsOf(const Type& type) {
    const Type* definition = type.GenericDefinition();
    if (definition == &TypeOf<Math::Vector2<Param<0>>>()) return 2;
    return definition == &TypeOf<Math::Vector3<Param<0>>>() ? 3 : 1;
}

// Finds a conversion between two number types, or from an object that stands for a number.
TypeConversion FindNumericConversion(const Type& source, const Type& result) {
    const int32_t to = IndexOfNumber(result);
    if (to < 0) return {};
    if (const int32_t from = IndexOfNumber(source); from >= 0) {
        const NumberConversion* number = FindNumberConversion(from, to);
        return number ? TypeConversion{&source, &result, nullptr, number, 1, number->kind} : TypeConversion();
    }
    if (!source.IsHeldByRef()) return {};
    for (const Conversion& conversion : source.Conversions()) {
        if (!conversion.FindMarkup<StandsForNumber>()) continue;
        const int32_t via = IndexOfNumber(conversion.To());
        if (to == cFixedPoint && via != to) return {};
        const NumberConversion* number = FindNumberConversion(via, to);
        return {&source, &result, &conversion, number, 1, number->kind};
    }
    return {};
}

TypeConversion FindRegistered(const Type& source, const Type& result) {
    if (const int32_t components = ComponentsOf(source); components > 1) {
        if (source.GenericDefinition() != result.GenericDefinition()) return {};
        TypeConversion conversion = FindNumericConversion(*source.GenericArguments()[0], *result.GenericArguments()[0]);
        if (!conversion.source) return {};
        conversion.source = &source;
        conversion.result = &result;
        conversion.components = components;
        return conversion;
    }
    if (TypeConversion conversion = FindNumericConversion(source, result); conversion.source) return conversion;
    std::lock_guard lock(GetRegisteredOperators().mutex);
    const TypeConversion* registered = GetRegisteredOperators().byTypes.Find({&source, &result});
    return registered ? *registered : TypeConversion();
}

TypeConversion FindOperator(ConversionParams params, const Type& source, const Type& result) {
    for (ConversionParams kind : {ConversionParams::Implicit, ConversionParams::Explicit}) {
        if (!HaveCommonFlag(params, kind)) continue;
        if (const auto* found = FindConversionOperator(source, result, kind == ConversionParams::Implicit))
            return {&source, &result, found, nullptr, 1, kind};
    }
    return {};
}

} // namespace

TypeConversion FindConversion(ConversionParams params, const Type& source, const Type& result) {
    if (Accepts(result, source)) return {&source, &result};
    if (TypeConversion conversion = FindRegistered(source, result); conversion.source)
        return HaveCommonFlag(params, conversion.kind) ? conversion : TypeConversion();
    const TypeConversion conversion = FindOperator(params, source, result);
    if (conversion.source && HaveCommonFlag(params, ConversionParams::CacheMethod)) {
        std::lock_guard lock(GetRegisteredOperators().mutex);
        GetRegisteredOperators().byTypes[{&source, &result}] = conversion;
    }
    return conversion;
}

const Conversion* FindConversionOperator(const Type& source, const Type& result, bool isImplicit) {
    for (const Type* declaring : {&result, &source}) {
        const Conversion* fitting = nullptr;
        for (const Conversion& conversion : declaring->Conversions()) {
            if (conversion.isImplicit != isImplicit || &conversion.To() != &result) continue;
            if (&conversion.From() == &source) return &conversion;
            if (!fitting && Accepts(conversion.From(), source)) fitting = &conversion;
        }
        if (fitting) return fitting;
    }
    return nullptr;
}

bool HasRegisteredConversionFunc(const Type* source, const Type* result) {
    return source && result && (Accepts(*result, *source) || FindRegistered(*source, *result).source);
}

bool HasConversionFunc(const Type* source, const Type* result) {
    return HasRegisteredConversionFunc(source, result) ||
           (source && result && FindOperator(cAnyKind, *source, *result).source);
}

void RaiseNoConversion(const ValueView& value, const Type& result) {
    if (value.IsEmpty()) throw InvalidCastException("type " + result.FullName() + " is not a nullable type");
    throw InvalidCastException("unable to convert type " + value.GetType().FullName() + " to type " +
                               result.FullName());
}

} // namespace Qz::Core::TypeExtensions::TypeUtil
