#pragma once
// Converts values to text.
//
//     TextOf(0.5)                          // "0.5"
//     TextOf(255, "X4")                    // "00FF"
//     AppendText(line, player);            // a Ref: appends the object's ToString(), or nothing if the Ref is empty
//     AppendText(line, price, "N2", culture);
//
// A class is supported if it has a member function `std::string ToString() const`, or `std::string
// ToString(std::string_view style, const Culture& culture) const` if it has several formats. To build whole sentences,
// see Format.h.
#include <concepts>
#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace Qz {

class DateTime;
class Decimal;
class Object;
class Type;
struct Culture;
struct TimeSpan;
template<class T> class Ref;
template<class T> constexpr const Type& TypeOf() noexcept;

// Returns the culture for all text that isn't shown to players.
const Culture& InvariantCulture() noexcept;

namespace Detail {

void AppendInteger(std::string& out, int64_t value, int32_t bytes, std::string_view style, const Culture& culture);
void AppendUnsigned(std::string& out, uint64_t value, std::string_view style, const Culture& culture);
void AppendFloating(std::string& out, double value, std::string_view style, const Culture& culture);
void AppendFloating(std::string& out, float value, std::string_view style, const Culture& culture);
void AppendValue(std::string& out, const Decimal& value, std::string_view style, const Culture& culture);
void AppendValue(std::string& out, const DateTime& time, std::string_view style, const Culture& culture);
void AppendValue(std::string& out, const TimeSpan& span, std::string_view style, const Culture& culture);
void AppendCharacter(std::string& out, char32_t character);
void AppendObject(std::string& out, const Object* object);
void AppendType(std::string& out, const Type* type);
void AppendFailure(std::string& out, const std::exception_ptr& failure);
// Appends the enumerator's name. If it has none, or if `style` requests a number, appends the number instead.
void AppendEnumerator(std::string& out, const Type& type, int64_t value, std::string_view style,
                      const Culture& culture);

template<class T> inline constexpr bool cIsRef = false;
template<class T> inline constexpr bool cIsRef<Ref<T>> = true;
template<class T> inline constexpr bool cIsOptional = false;
template<class T> inline constexpr bool cIsOptional<std::optional<T>> = true;

template<class T>
concept Character = std::same_as<T, char> || std::same_as<T, char16_t> || std::same_as<T, char32_t>;
template<class T>
concept TextLike = std::convertible_to<const T&, std::string_view>;
template<class T>
concept DecimalOrTime = std::same_as<T, Decimal> || std::same_as<T, DateTime> || std::same_as<T, TimeSpan>;
template<class T>
concept TypeLike = std::same_as<T, Type> || std::same_as<T, const Type*>;
template<class T>
concept HasToString = requires(const T& value) {
    { value.ToString() } -> std::convertible_to<std::string_view>;
};
template<class T>
concept HasFormattedToString = requires(const T& value, std::string_view style, const Culture& culture) {
    { value.ToString(style, culture) } -> std::convertible_to<std::string_view>;
};

template<class T> constexpr bool HasTextForm() {
    if constexpr (cIsOptional<T>)
        return HasTextForm<typename T::value_type>();
    else
        return std::is_arithmetic_v<T> || std::is_enum_v<T> || cIsRef<T> || TextLike<T> || TypeLike<T> ||
               DecimalOrTime<T> || HasFormattedToString<T> || HasToString<T> || std::derived_from<T, std::exception> ||
               std::same_as<T, std::exception_ptr> || std::is_null_pointer_v<T>;
}

} // namespace Detail

template<class T>
concept HasText = Detail::HasTextForm<std::remove_cvref_t<T>>();

template<HasText T>
void AppendText(std::string& out, const T& value, std::string_view style = {},
                const Culture& culture = InvariantCulture()) {
    if constexpr (std::same_as<T, bool>)
        out += value ? "True" : "False";
    else if constexpr (Detail::Character<T>)
        Detail::AppendCharacter(out, static_cast<char32_t>(static_cast<std::make_unsigned_t<T>>(value)));
    else if constexpr (std::is_enum_v<T>)
        Detail::AppendEnumerator(out, TypeOf<T>(), static_cast<int64_t>(value), style, culture);
    else if constexpr (std::signed_integral<T>)
        Detail::AppendInteger(out, value, sizeof(T), style, culture);
    else if constexpr (std::unsigned_integral<T>)
        Detail::AppendUnsigned(out, value, style, culture);
    else if constexpr (std::floating_point<T>)
        Detail::AppendFloating(out, value, style, culture);
    else if constexpr (Detail::DecimalOrTime<T>)
        Detail::AppendValue(out, value, style, culture);
    else if constexpr (std::is_null_pointer_v<T>)
        return;
    else if constexpr (std::is_pointer_v<T> && Detail::TextLike<T>)
        out += value ? std::string_view(value) : std::string_view();
    else if constexpr (Detail::TextLike<T>)
        out += std::string_view(value);
    else if constexpr (Detail::cIsRef<T>)
        Detail::AppendObject(out, value.AsObject());
    else if constexpr (std::same_as<T, Type>)
        Detail::AppendType(out, &value);
    else if constexpr (std::same_as<T, const Type*>)
        Detail::AppendType(out, value);
    else if constexpr (Detail::HasFormattedToString<T>)
        out += value.ToString(style, culture);
    else if constexpr (Detail::HasToString<T>)
        out += value.ToString();
    else if constexpr (std::derived_from<T, std::exception>)
        out += value.what();
    else if constexpr (std::same_as<T, std::exception_ptr>)
        Detail::AppendFailure(out, value);
    else if (value)
        AppendText(out, *value, style, culture);
}

template<HasText T>
std::string TextOf(const T& value, std::string_view style = {}, const Culture& culture = InvariantCulture()) {
    std::string text;
    AppendText(text, value, style, culture);
    return text;
}

} // namespace Qz

// AppendText uses TypeOf<T>() for enumerators, and TypeOf needs the templates in Value.h. Value.h itself includes this
// header, so it must be included last.
#include "runtime/types/Value.h"
