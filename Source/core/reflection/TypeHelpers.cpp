#include "core/reflection/TypeHelpers.h"

#include "core/conversion/TypeUtil.h"

#include <algorithm>

namespace Qz::Core::TypeExtensions::TypeHelpers {

namespace {

constexpr const Type* cPrimitives[] = {&TypeOf<bool>(),    &TypeOf<char16_t>(), &TypeOf<int8_t>(),  &TypeOf<uint8_t>(),
                                       &TypeOf<int16_t>(), &TypeOf<uint16_t>(), &TypeOf<int32_t>(), &TypeOf<uint32_t>(),
                                       &TypeOf<int64_t>(), &TypeOf<uint64_t>(), &TypeOf<float>(),   &TypeOf<double>()};

bool ArePrimitive(const Type& source, const Type& result) {
    auto isPrimitive = [](const Type& type) {
        return std::find(std::begin(cPrimitives), std::end(cPrimitives), &type) != std::end(cPrimitives);
    };
    return isPrimitive(source) && isPrimitive(result);
}

bool IsWidening(const Type& source, const Type& result) {
    return TypeUtil::FindConversion(ConversionParams::Implicit, source, result).source;
}

} // namespace

bool AcceptsWithWidening(const Type& wanted, const Type& given) {
    return IsAssignableFrom(wanted, given) || (ArePrimitive(given, wanted) && IsWidening(given, wanted));
}

bool CanConvertTo(const Type* source, const Type* result, ReturnTypeMatch returnTypeMatch, bool allowExplicit) {
    if (!source || !result) return false;
    if (IsAssignableFrom(*result, *source)) return true;
    if (ArePrimitive(*source, *result)) return allowExplicit || IsWidening(*source, *result);
    return GetConversionMethod(*source, *result, true, returnTypeMatch) ||
           (allowExplicit && GetConversionMethod(*source, *result, false, returnTypeMatch));
}

const Conversion* GetConversionMethod(const Type& source, const Type& result, bool isImplicit,
                                      ReturnTypeMatch returnTypeMatch) {
    if (returnTypeMatch == ReturnTypeMatch::Exact) return TypeUtil::FindConversionOperator(source, result, isImplicit);
    for (const Type* declaring : {&result, &source})
        for (const Conversion& conversion : declaring->Conversions())
            if (conversion.isImplicit == isImplicit && IsAssignableFrom(conversion.From(), source) &&
                IsAssignableFrom(result, conversion.To()))
                return &conversion;
    return nullptr;
}

bool IsAssignableFromNull(const Type* type) {
    if (!type) return false;
    switch (type->Kind()) {
    case TypeKind::Class:
    case TypeKind::Interface:
    case TypeKind::Array:
    case TypeKind::Collection:
    case TypeKind::Delegate: return true;
    default: return type == &TypeOf<std::string>();
    }
}

bool IsAssignableFrom(const Type& type, const ValueView& value) {
    return value.IsEmpty() ? IsAssignableFromNull(&type) : CanConvertTo(&value.GetType(), &type);
}

} // namespace Qz::Core::TypeExtensions::TypeHelpers
