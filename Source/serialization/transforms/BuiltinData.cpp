#include "serialization/transforms/BuiltinData.h"

#include "core/conversion/TypeUtil.h"
#include "core/helpers/UntypedData.h"
#include "core/time/TimeUtils.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/text/TimeText.h"
#include "serialization/versions/Held.h"

#include <algorithm>
#include <cmath>

namespace Qz::Serialization::BuiltinData {

using Core::Math::FixedPointNumber;

namespace {

template<class T> JsonValue WriteOne(const T& value) {
    if constexpr (std::floating_point<T>)
        return std::isfinite(value) ? JsonValue(double{value}) : JsonValue(TextOf(value));
    else if constexpr (std::same_as<T, FixedPointNumber>)
        return value.ToExactString();
    else if constexpr (std::same_as<T, DateTime>)
        return Core::Time::TimeUtils::ToExactString(value);
    else if constexpr (std::same_as<T, char16_t>)
        return uint16_t{value};
    else if constexpr (std::same_as<T, TimeSpan> || std::same_as<T, Decimal>)
        return TextOf(value);
    else
        return value;
}

template<class T> T ReadOne(const JsonValue& data) {
    if constexpr (std::same_as<T, std::string>) {
        return data.As<std::string>();
    } else if constexpr (std::same_as<T, FixedPointNumber>) {
        const auto& text = data.As<std::string>();
        T number;
        if (T::TryParse(text, number)) return number;
        throw FormatException("cannot parse \"" + text + "\" into a FixedPointNumber");
    } else if constexpr (std::same_as<T, DateTime>) {
        return Core::Time::TimeUtils::FromExactString(data.As<std::string>());
    } else if constexpr (std::same_as<T, TimeSpan>) {
        return Parse<TimeSpan>(data.As<std::string>());
    } else {
        if (const auto* text = data.TryAs<std::string>()) {
            if constexpr (std::same_as<T, Decimal>) return Decimal::Parse(*text);
            if constexpr (std::floating_point<T>) return Parse<T>(*text);
        }
        return Core::TypeExtensions::TypeUtil::Convert<T>(Core::ViewOf(data));
    }
}

struct Form {
    const Type* type;
    JsonValue (*write)(const void* value);
    Value (*read)(const JsonValue& data);
};

template<class T>
constexpr Form cForm{&TypeOf<T>(), [](const void* value) { return WriteOne(*static_cast<const T*>(value)); },
                     [](const JsonValue& data) { return Value(ReadOne<T>(data)); }};

constexpr Form cForms[] = {
    cForm<bool>,    cForm<uint8_t>,          cForm<int8_t>,      cForm<char16_t>, cForm<int16_t>, cForm<uint16_t>,
    cForm<int32_t>, cForm<uint32_t>,         cForm<int64_t>,     cForm<uint64_t>, cForm<float>,   cForm<double>,
    cForm<Decimal>, cForm<FixedPointNumber>, cForm<std::string>, cForm<TimeSpan>, cForm<DateTime>};

const Form* Find(const Type& type) {
    for (const Form& form : cForms)
        if (form.type == &type) return &form;
    return nullptr;
}

bool IsVector(const Type& type) {
    const Type* definition = type.GenericDefinition();
    return definition == &TypeOf<Core::Math::Vector2<Param<0>>>() ||
           definition == &TypeOf<Core::Math::Vector3<Param<0>>>();
}

const Form& Get(const Type& type) {
    if (const Form* form = Find(type)) return *form;
    throw NotSupportedException(type.FullName() + " can't be written as data.");
}

} // namespace

bool Has(const Type& type) { return Find(type) || IsVector(type); }

JsonValue Write(const ValueView& value) {
    const Type& type = value.GetType();
    if (!IsVector(type)) return Get(type).write(value.Address());
    JsonArray components;
    for (const Field& component : type.Fields()) components.Add(Write(component.Read(value)));
    return components;
}

Value Read(const Type& type, const JsonValue& data) {
    if (!IsVector(type)) return Get(type).read(data);
    const auto& components = data.As<JsonArray>();
    Held vector(*type.ValueStorage());
    for (size_t i = 0; i < type.Fields().size(); ++i) {
        const Field& component = type.Fields()[i];
        component.Write(Place(type, vector.Address()), Read(component.GetType(), components[i]));
    }
    return vector.Read();
}

bool IsDefault(const ValueView& value) {
    if (value.Is<std::string>()) return false;
    const Type& type = value.GetType();
    if (IsVector(type))
        return std::ranges::all_of(type.Fields(),
                                   [&](const Field& component) { return IsDefault(component.Read(value)); });
    const Value zero = type.Zero();
    return value == zero;
}

} // namespace Qz::Serialization::BuiltinData
