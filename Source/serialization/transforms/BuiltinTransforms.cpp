#include "serialization/transforms/ChainTransform.h"

#include "core/conversion/TypeUtil.h"
#include "core/logging/QzLogger.h"

namespace Qz::Serialization {

namespace TypeUtil = Core::TypeExtensions::TypeUtil;

namespace {

bool IsInteger(const Type* type) {
    static constexpr const Type* cIntegers[] = {&TypeOf<int8_t>(),   &TypeOf<uint8_t>(), &TypeOf<int16_t>(),
                                                &TypeOf<uint16_t>(), &TypeOf<int32_t>(), &TypeOf<uint32_t>(),
                                                &TypeOf<int64_t>(),  &TypeOf<uint64_t>()};
    return std::find(std::begin(cIntegers), std::end(cIntegers), type) != std::end(cIntegers);
}

ValueTransform ToEnum(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    return [&source, &target](ITypeValue& value) -> ITypeValue& {
        const auto number = Core::ConvertTo<int32_t>(value.StoredValue());
        if (!target.enumeration->FindName(number))
            Core::QzLogger::LogWarning("Serialization",
                                       "converting {0} to {1} and value {2} does not correspond to a valid enum value",
                                       source.TypeName(), target.TypeName(), number);
        return value.Tree().MakeLeaf(target, number);
    };
}

ValueTransform ToInteger(const TypeVersionInfo& target) {
    return [&target](ITypeValue& value) -> ITypeValue& {
        return value.Tree().MakeLeaf(target, Core::ConvertScalar(value.StoredValue(), *target.type));
    };
}

} // namespace

ValueTransform MakeBuiltinTransform(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    const Type* integer = source.isEnum ? source.enumeration->underlying : source.isBuiltin ? source.type : nullptr;
    if (target.isEnum) return IsInteger(integer) ? ToEnum(source, target) : ValueTransform();
    if (!target.isBuiltin || !target.type) return {};
    if (source.isEnum) return IsInteger(target.type) && IsInteger(integer) ? ToInteger(target) : ValueTransform();
    if (!source.isBuiltin || !TypeUtil::HasRegisteredConversionFunc(source.type, target.type)) return {};
    return [&target,
            convert = TypeUtil::TryGetConversionFunc(*source.type, *target.type)](ITypeValue& value) -> ITypeValue& {
        return value.Tree().MakeLeaf(target, convert(value.StoredValue()));
    };
}

} // namespace Qz::Serialization
