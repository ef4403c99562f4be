// Compares fixed-point numbers with values of any type, and converts them to other types.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/Exception.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/types/Describe.h"

namespace Qz::Core::Math {

namespace {

int32_t Sign(std::partial_ordering order) { return order < 0 ? -1 : order == 0 ? 0 : 1; } // unordered counts as greater

template<class T> int32_t Compare(FixedPointNumber number, const ValueView& other) {
    const T& value = *static_cast<const T*>(other.Address());
    if constexpr (WholeNumber<T> || std::same_as<T, FixedPointNumber>)
        return Sign(number <=> value);
    else if constexpr (std::same_as<T, uint64_t>)
        return Sign(number <=> static_cast<int64_t>(std::min<uint64_t>(value, FixedPointNumber::OneL * 8)));
    else if constexpr (std::same_as<T, Decimal>)
        return Sign(Decimal(number.ToDouble()) <=> value);
    else
        return Sign(number.ToDouble() <=> static_cast<double>(value));
}

template<class T> Value Convert(FixedPointNumber number, const Culture& culture) {
    if constexpr (std::same_as<T, std::string>)
        return number.ToString({}, culture);
    else if constexpr (std::same_as<T, bool>)
        return number != 0;
    else if constexpr (Integer<T>)
        return static_cast<T>(number);
    else
        return static_cast<T>(number.ToDouble());
}

// The functions that compare fixed-point numbers with values of one type, and convert them to that type.
struct TypeOperations {
    const Type* type;
    int32_t (*compare)(FixedPointNumber, const ValueView&); // null if the two can't be compared
    Value (*convert)(FixedPointNumber, const Culture&);     // null if there is no conversion
};

constexpr TypeOperations cOperations[] = {
    {&TypeOf<FixedPointNumber>(), &Compare<FixedPointNumber>, nullptr},
    {&TypeOf<int8_t>(), &Compare<int8_t>, &Convert<int8_t>},
    {&TypeOf<uint8_t>(), &Compare<uint8_t>, &Convert<uint8_t>},
    {&TypeOf<int16_t>(), &Compare<int16_t>, &Convert<int16_t>},
    {&TypeOf<uint16_t>(), &Compare<uint16_t>, &Convert<uint16_t>},
    {&TypeOf<int32_t>(), &Compare<int32_t>, &Convert<int32_t>},
    {&TypeOf<uint32_t>(), &Compare<uint32_t>, &Convert<uint32_t>},
    {&TypeOf<int64_t>(), &Compare<int64_t>, &Convert<int64_t>},
    {&TypeOf<uint64_t>(), &Compare<uint64_t>, &Convert<uint64_t>},
    {&TypeOf<char16_t>(), &Compare<char16_t>, &Convert<char16_t>},
    {&TypeOf<float>(), &Compare<float>, &Convert<float>},
    {&TypeOf<double>(), &Compare<double>, &Convert<double>},
    {&TypeOf<Decimal>(), &Compare<Decimal>, &Convert<Decimal>},
    {&TypeOf<bool>(), nullptr, &Convert<bool>},
    {&TypeOf<std::string>(), nullptr, &Convert<std::string>},
};

const TypeOperations* FindOperationsFor(const Type& type) {
    for (const TypeOperations& operations : cOperations)
        if (operations.type == &type) return &operations;
    return nullptr;
}

} // namespace

// Methods that modify the number are omitted, because callers only have a copy.
void Describe(DescriptionOf<FixedPointNumber>& type) {
    using Fixed = FixedPointNumber;
    type.Property("IntegralPart", &Fixed::IntegralPart);
    type.Property("FractionalPart", &Fixed::FractionalPart);
    type.Method("ToLong", &Fixed::ToLong);
    type.Method("ToInt", &Fixed::ToInt);
    type.Method("ToDouble", &Fixed::ToDouble);
    type.Method("ToFloat", &Fixed::ToFloat);
    type.Method("ToDecimal", &Fixed::ToDecimal);
    type.Method<int32_t (Fixed::*)(Fixed) const noexcept>("CompareTo", &Fixed::CompareTo, {"number"});
    type.Method<int64_t (Fixed::*)(Fixed) const>("MultiplyToLong", &Fixed::MultiplyToLong, {"n"});
    type.Method<Fixed (Fixed::*)() const>("Sqrt", &Fixed::Sqrt);
    type.Method<Fixed (Fixed::*)(Fixed) const>("Power", &Fixed::Power, {"power"});
    type.Method<Fixed (Fixed::*)(Fixed, Fixed) const>("Power", &Fixed::Power, {"power", "precision"});
}

int32_t FixedPointNumber::CompareTo(const ValueView& other) const {
    const TypeOperations* operations = other.IsEmpty() ? nullptr : FindOperationsFor(other.GetType());
    if (!operations || !operations->compare) throw ArgumentException("argument is not a FixedPointNumber");
    return operations->compare(*this, other);
}

bool FixedPointNumber::Equals(const ValueView& other) const noexcept {
    return !other.IsEmpty() && &other.GetType() == &TypeOf<FixedPointNumber>() &&
           *static_cast<const FixedPointNumber*>(other.Address()) == *this;
}

Value FixedPointNumber::ToType(const Type& type, const Culture& culture) const {
    if (&type == &TypeOf<FixedPointNumber>()) return *this;
    const TypeOperations* operations = FindOperationsFor(type);
    if (!operations || !operations->convert)
        throw InvalidCastException("A FixedPointNumber can't be converted to '" + type.FullName() + "'.");
    return operations->convert(*this, culture);
}

} // namespace Qz::Core::Math
