#pragma once
// Conversions from one type to another. A TypeConversion describes the steps of a conversion, and a ConversionFunction
// performs it. TypeUtil.h looks up both.
#include "runtime/types/Members.h"

namespace Qz::Core::TypeExtensions {

enum class ConversionParams : uint8_t { None = 0, Implicit = 1, Explicit = 2, CacheMethod = 4 };

constexpr ConversionParams operator|(ConversionParams a, ConversionParams b) {
    return static_cast<ConversionParams>(static_cast<uint8_t>(a) | static_cast<uint8_t>(b));
}
constexpr bool HaveCommonFlag(ConversionParams a, ConversionParams b) {
    return (static_cast<uint8_t>(a) & static_cast<uint8_t>(b)) != 0;
}

// Converts one number type to another, or to itself.
struct NumberConversion {
    void (*convert)(const void* from, void* to) = nullptr;
    ConversionParams kind = ConversionParams::None;
    uint8_t sourceSize = 0;
    uint8_t resultSize = 0;
};

// A conversion has up to two stages: the conversion operator, applied to each component of the source, and the number
// conversion, applied to the result. If neither is set, the value is returned unchanged.
struct TypeConversion {
    const Type* source = nullptr;
    const Type* result = nullptr;
    const Conversion* conversionOperator = nullptr;
    const NumberConversion* number = nullptr;
    int32_t components = 1; // number of components; 1 unless the source is a vector
    ConversionParams kind = ConversionParams::None;

    bool operator==(const TypeConversion&) const = default;

    // Requires `number`. `from` is the result of ValueView::Address(); `to` may be uninitialized memory.
    void ConvertNumbers(const void* from, void* to) const {
        if (conversionOperator) return ConvertByOperator(from, to);
        const auto* component = static_cast<const std::byte*>(from);
        auto* converted = static_cast<std::byte*>(to);
        for (int32_t i = 0; i < components; ++i, component += number->sourceSize, converted += number->resultSize)
            number->convert(component, converted);
    }
    // Throws if the value isn't of the source type. An enumerator counts as its underlying integer.
    void CheckSource(const ValueView& value) const;
    Value Convert(const ValueView& value) const;

private:
    void ConvertByOperator(const void* from, void* to) const;
};

// Converts an S to an R. Either may be `Value`. In that case, the actual type is the one for which the function was
// looked up. Functions that perform the same conversion are equal. An empty function is false and can't be called.
template<class S, class R> class ConversionFunction {
public:
    ConversionFunction() = default;
    explicit ConversionFunction(const TypeConversion& conversion) : _conversion(conversion) {}

    explicit operator bool() const noexcept { return _conversion.source; }
    bool operator==(const ConversionFunction&) const = default;

    R operator()(const std::conditional_t<std::same_as<S, Value>, ValueView, S>& value) const {
        if constexpr (std::same_as<R, Value>) {
            return _conversion.Convert(ViewOf(value));
        } else {
            if constexpr (std::is_trivially_copyable_v<R> && std::is_default_constructible_v<R>) {
                if (_conversion.number) {
                    const ValueView view = ViewOf(value);
                    if constexpr (std::same_as<S, Value>) _conversion.CheckSource(view);
                    R result;
                    _conversion.ConvertNumbers(view.Address(), &result);
                    return result;
                }
            }
            return _conversion.Convert(ViewOf(value)).template As<R>();
        }
    }

private:
    static ValueView ViewOf(const ValueView& value) { return value; }
    template<class T> static ValueView ViewOf(const T& value) { return ValueView::Of(value); }

    TypeConversion _conversion;
};

} // namespace Qz::Core::TypeExtensions
