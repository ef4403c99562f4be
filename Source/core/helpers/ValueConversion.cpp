#include "core/helpers/ValueConversion.h"

#include "core/numbers/FixedPointNumber.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/TimeText.h"
#include "runtime/text/Utf.h"

#include <cmath>
#include <variant>

namespace Qz::Core {

namespace {

using Math::FixedPointNumber;

// A value that is being converted. Negative integers are held as int64_t, all other integers as uint64_t.
using Scalar = std::variant<bool, int64_t, uint64_t, float, double, Decimal, char16_t, DateTime, std::string_view>;

template<class T> inline constexpr bool cIsNumber = !std::same_as<T, char16_t> && !std::same_as<T, DateTime>;

// Strings convert to every type, and numbers to each other. Characters also convert to and from integers. Only strings
// convert to DateTime.
template<class T, class From> constexpr bool CanBecome() {
    if constexpr (std::same_as<T, From> || std::same_as<From, std::string_view>)
        return true;
    else if constexpr (std::same_as<T, char16_t>)
        return std::same_as<From, int64_t> || std::same_as<From, uint64_t>;
    else if constexpr (std::same_as<From, char16_t>)
        return Integer<T>;
    else
        return cIsNumber<T> && cIsNumber<From>;
}

char16_t ParseCharacter(std::string_view text) {
    size_t at = 0;
    if (CountUtf16(text) != 1) throw FormatException("'" + std::string(text) + "' isn't a single character.");
    return static_cast<char16_t>(DecodeUtf8(text, at));
}

template<class T> Scalar Read(const void* address) {
    const T& value = *static_cast<const T*>(address);
    if constexpr (!Integer<T> || std::same_as<T, char16_t>)
        return value;
    else if (value < T{})
        return static_cast<int64_t>(value);
    else
        return static_cast<uint64_t>(value);
}

template<class T, class From> T To(const From& value) {
    if constexpr (std::same_as<T, From>) {
        return value;
    } else if constexpr (std::same_as<From, std::string_view>) {
        if constexpr (std::same_as<T, Decimal>)
            return Decimal::Parse(value);
        else if constexpr (std::same_as<T, char16_t>)
            return ParseCharacter(value);
        else
            return Parse<T>(value);
    } else if constexpr (std::same_as<T, char16_t>) {
        return static_cast<char16_t>(CheckedTo<uint16_t>(value));
    } else if constexpr (std::same_as<From, char16_t>) {
        return CheckedTo<T>(static_cast<uint16_t>(value));
    } else if constexpr (std::same_as<T, bool>) {
        return value != From{};
    } else if constexpr (std::same_as<From, bool>) {
        return T(static_cast<int8_t>(value));
    } else if constexpr (!Integer<T>) {
        const T result = static_cast<T>(value);
        if constexpr (std::floating_point<T> && std::floating_point<From>)
            if (std::isinf(result) && !std::isinf(value)) ThrowOverflow();
        return result;
    } else if constexpr (std::same_as<From, Decimal>) {
        return static_cast<T>(Decimal::Round(value));
    } else if constexpr (std::floating_point<From>) {
        return CheckedTo<T>(std::nearbyint(value));
    } else {
        return CheckedTo<T>(value);
    }
}

template<class T> Value Make(const Scalar& scalar) {
    return std::visit(
        []<class From>(const From& value) -> Value {
            if constexpr (CanBecome<T, From>())
                return To<T>(value);
            else
                return {};
        },
        scalar);
}

struct ScalarType {
    const Type* type;
    Scalar (*read)(const void* address);
    Value (*make)(const Scalar& scalar); // returns an empty value if there is no such conversion
    bool isNumber;
};

template<class T> constexpr ScalarType cScalar{&TypeOf<T>(), &Read<T>, &Make<T>, cIsNumber<T>};

constexpr ScalarType cScalarTypes[] = {
    cScalar<bool>,
    cScalar<int8_t>,
    cScalar<uint8_t>,
    cScalar<int16_t>,
    cScalar<uint16_t>,
    cScalar<int32_t>,
    cScalar<uint32_t>,
    cScalar<int64_t>,
    cScalar<uint64_t>,
    cScalar<float>,
    cScalar<double>,
    cScalar<Decimal>,
    cScalar<char16_t>,
    cScalar<DateTime>,
    {&TypeOf<std::string>(), &Read<std::string>, nullptr, false}, // ConvertScalar calls ToString() instead
};

const ScalarType* Find(const Type& type) {
    for (const ScalarType& scalar : cScalarTypes)
        if (scalar.type == &type) return &scalar;
    return nullptr;
}

} // namespace

Value ConvertScalar(const ValueView& value, const Type& type) {
    const Type& from = value.GetType();
    if (&from == &TypeOf<FixedPointNumber>()) return value.As<FixedPointNumber>().ToType(type, InvariantCulture());
    const ScalarType* source = Find(from.UnderlyingType() ? *from.UnderlyingType() : from);
    const ScalarType* target = Find(type);
    if (!source || !target) RaiseWrongType(from, type);
    if (!target->make) return value.ToString();
    Value made = target->make(source->read(value.Address()));
    if (made.IsEmpty()) RaiseWrongType(from, type);
    return made;
}

bool IsNumericType(const Type& type) noexcept {
    if (type.Kind() == TypeKind::Enumeration || &type == &TypeOf<FixedPointNumber>()) return true;
    const ScalarType* scalar = Find(type);
    return scalar && scalar->isNumber;
}

void RaiseNothingToConvert(const Type& type) {
    throw InvalidCastException("There is no value to convert to '" + type.FullName() + "'.");
}

} // namespace Qz::Core
