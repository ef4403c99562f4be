#include "core/conversion/ConversionTable.h"

#include "core/numbers/NumberCast.h"

#include <tuple>

namespace Qz::Core::TypeExtensions {

namespace {

using Math::CastNumber;
using Math::FixedPointNumber;

using Numbers = std::tuple<uint8_t, int8_t, char16_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float,
                           double, Decimal, FixedPointNumber>;
static_assert(std::tuple_size_v<Numbers> == cNumberTypeCount);

template<class S, class R> void Convert(const void* from, void* to) {
    *static_cast<R*>(to) = CastNumber<R>(*static_cast<const S*>(from));
}

// Whether S converts implicitly to R. R must be able to hold the magnitude of every S, and conversions to
// FixedPointNumber are always explicit.
template<class S, class R> constexpr bool IsWidening() {
    if constexpr (std::same_as<S, R>)
        return true;
    else if constexpr (!Integer<S>)
        return std::same_as<S, float> && std::same_as<R, double>;
    else if constexpr (!Integer<R>)
        return !std::same_as<R, FixedPointNumber>;
    else if constexpr (std::same_as<R, char16_t>)
        return false;
    else if constexpr (std::is_signed_v<S> == std::is_signed_v<R>)
        return sizeof(S) < sizeof(R) || (std::same_as<S, char16_t> && std::same_as<R, uint16_t>);
    else
        return std::is_unsigned_v<S> && sizeof(S) < sizeof(R);
}

template<class S, class R> constexpr NumberConversion MakeConversion() {
    constexpr bool isAbsent = std::same_as<R, FixedPointNumber> &&
                              (std::same_as<S, Decimal> || (std::is_unsigned_v<S> && !std::same_as<S, uint64_t>));
    if constexpr (isAbsent)
        return {};
    else
        return {&Convert<S, R>, IsWidening<S, R>() ? ConversionParams::Implicit : ConversionParams::Explicit, sizeof(S),
                sizeof(R)};
}

struct Row {
    const Type* source;
    std::array<NumberConversion, cNumberTypeCount> results;
};

template<class S, class... R> constexpr Row MakeRow(const std::tuple<R...>*) {
    return {&TypeOf<S>(), {MakeConversion<S, R>()...}};
}
template<class... S> constexpr std::array<Row, cNumberTypeCount> MakeTable(const std::tuple<S...>* numbers) {
    return {MakeRow<S>(numbers)...};
}

constexpr std::array<Row, cNumberTypeCount> cTable = MakeTable(static_cast<const Numbers*>(nullptr));

} // namespace

int32_t IndexOfNumber(const Type& type) noexcept {
    for (int32_t i = 0; i < cNumberTypeCount; ++i)
        if (cTable[static_cast<size_t>(i)].source == &type) return i;
    return -1;
}

const NumberConversion* FindNumberConversion(int32_t source, int32_t result) noexcept {
    const NumberConversion& found = cTable[static_cast<size_t>(source)].results[static_cast<size_t>(result)];
    return found.convert ? &found : nullptr;
}

} // namespace Qz::Core::TypeExtensions
