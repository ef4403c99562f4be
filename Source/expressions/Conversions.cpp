#include "expressions/Conversions.h"

#include "core/numbers/NumberCast.h"

namespace Qz::Express {

using namespace Core::TypeExtensions;

namespace {

using Core::Math::FixedPointNumber;

template<class S>
constexpr NumberConversion cToFixedPoint{[](const void* from, void* to) {
                                             *static_cast<FixedPointNumber*>(to) =
                                                 Core::Math::CastNumber<FixedPointNumber>(*static_cast<const S*>(from));
                                         },
                                         ConversionParams::Explicit, sizeof(S), sizeof(FixedPointNumber)};

// Conversions to fixed-point numbers that TypeUtil doesn't provide.
constexpr std::pair<const Type*, const NumberConversion*> cToFixedPointFrom[] = {
    {&TypeOf<uint8_t>(), &cToFixedPoint<uint8_t>},   {&TypeOf<char16_t>(), &cToFixedPoint<char16_t>},
    {&TypeOf<uint16_t>(), &cToFixedPoint<uint16_t>}, {&TypeOf<uint32_t>(), &cToFixedPoint<uint32_t>},
    {&TypeOf<Decimal>(), &cToFixedPoint<Decimal>},
};

} // namespace

bool IsClassType(const Type& type) noexcept {
    return type.Kind() != TypeKind::Interface && TypeHelpers::IsAssignableFromNull(&type);
}

Value NullConditionalResult(const Storage& storage) {
    return TypeHelpers::IsAssignableFromNull(storage) ? Value() : storage.type->Zero();
}

TypeConversion FindCast(const Type& source, const Type& target) {
    if (&target == &TypeOf<FixedPointNumber>())
        for (const auto& [from, number] : cToFixedPointFrom)
            if (from == &source) return {&source, &target, nullptr, number, 1, number->kind};
    return TypeUtil::FindConversion(TypeUtil::cAnyKind, source, target);
}

} // namespace Qz::Express
