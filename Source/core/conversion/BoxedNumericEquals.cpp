#include "core/conversion/TypeUtil.h"
#include "core/numbers/NumberCast.h"

#include <utility>
#include <variant>

namespace Qz::Core::TypeExtensions {

namespace {

using Math::FixedPointNumber;

using Number = std::variant<std::monostate, int64_t, uint64_t, float, double, Decimal, FixedPointNumber>;

template<class T, class As = int64_t> Number Read(const void* address) {
    return static_cast<As>(*static_cast<const T*>(address));
}

struct Reader {
    const Type* type;
    Number (*read)(const void* address);
};
constexpr Reader cReaders[] = {
    {&TypeOf<int8_t>(), &Read<int8_t>},
    {&TypeOf<uint8_t>(), &Read<uint8_t>},
    {&TypeOf<int16_t>(), &Read<int16_t>},
    {&TypeOf<uint16_t>(), &Read<uint16_t>},
    {&TypeOf<int32_t>(), &Read<int32_t>},
    {&TypeOf<uint32_t>(), &Read<uint32_t>},
    {&TypeOf<int64_t>(), &Read<int64_t>},
    {&TypeOf<uint64_t>(), &Read<uint64_t, uint64_t>},
    {&TypeOf<float>(), &Read<float, float>},
    {&TypeOf<double>(), &Read<double, double>},
    {&TypeOf<Decimal>(), &Read<Decimal, Decimal>},
    {&TypeOf<FixedPointNumber>(), &Read<FixedPointNumber, FixedPointNumber>},
};

Number NumberIn(const ValueView& value) {
    const Type& type = value.GetType();
    const Type* held = type.UnderlyingType() ? type.UnderlyingType() : &type;
    for (const Reader& reader : cReaders)
        if (reader.type == held) return reader.read(value.Address());
    return {};
}

bool Equals(FixedPointNumber left, uint64_t right) {
    return left.FractionalPart() == 0 && std::cmp_equal(left.ToLong(), right);
}

struct Comparison {
    template<class L, class R> bool operator()(const L& left, const R& right) const {
        if constexpr (std::same_as<L, std::monostate> || std::same_as<R, std::monostate>)
            return false;
        else if constexpr (Integer<L> && Integer<R>)
            return std::cmp_equal(left, right);
        else if constexpr (std::same_as<L, FixedPointNumber> && std::same_as<R, uint64_t>)
            return Equals(left, right);
        else if constexpr (std::same_as<R, FixedPointNumber> && std::same_as<L, uint64_t>)
            return Equals(right, left);
        else if constexpr (std::same_as<L, FixedPointNumber> && std::floating_point<R>)
            return left.ToDouble() == right;
        else if constexpr (std::same_as<R, FixedPointNumber> && std::floating_point<L>)
            return right.ToDouble() == left;
        else if constexpr (std::same_as<R, float> && Integer<L>)
            return Math::CastNumber<float>(left) == right;
        else if constexpr (std::floating_point<L> && Integer<R>)
            return left == static_cast<double>(right);
        else if constexpr (std::floating_point<R> && Integer<L>)
            return right == static_cast<double>(left);
        else if constexpr ((std::same_as<L, Decimal> && std::floating_point<R>) ||
                           (std::same_as<R, Decimal> && std::floating_point<L>))
            return false;
        else
            return left == right;
    }
};

} // namespace

bool TypeUtil::BoxedNumericEquals(const ValueView& lhs, const ValueView& rhs) {
    if (lhs.IsEmpty() || rhs.IsEmpty()) return lhs.IsEmpty() == rhs.IsEmpty();
    return std::visit(Comparison(), NumberIn(lhs), NumberIn(rhs));
}

} // namespace Qz::Core::TypeExtensions
