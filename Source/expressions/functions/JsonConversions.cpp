#include "expressions/functions/JsonConversions.h"

#include "core/helpers/UntypedData.h"
#include "core/numbers/FixedPointNumber.h"
#include "expressions/members/MemberPath.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

namespace Qz::Express::GlobalContext {

using Core::Math::FixedPointNumber;

namespace {

const ElementAccess* ElementsOf(const ValueView& value) {
    const Storage* storage = value.GetType().ValueStorage();
    return storage ? storage->elements : nullptr;
}
bool IsDictionary(const ValueView& value) {
    const ElementAccess* elements = ElementsOf(value);
    return value.Is<JsonObject>() || (elements && elements->value);
}
bool IsCollection(const ValueView& value) {
    return value.Is<JsonObject>() || value.Is<JsonArray>() || ElementsOf(value) != nullptr;
}

// Called with an element and an empty view, or with a key and its value.
using Visit = std::function<void(const ValueView&, const ValueView&)>;

void VisitAll(const ValueView& value, const Visit& visit) {
    if (value.Is<JsonObject>()) {
        for (const auto& [key, each] : value.As<JsonObject>()) visit(ValueView::Of(key), Core::ViewOf(each));
    } else if (value.Is<JsonArray>()) {
        for (const JsonValue& each : value.As<JsonArray>()) visit(Core::ViewOf(each), {});
    } else {
        struct Walk {
            const ElementAccess& access;
            const Visit& visit;
        } walk{*ElementsOf(value), visit};
        walk.access.walk(value.Address(), &walk, [](void* context, const void* element, const void* mapped) {
            const Walk& self = *static_cast<Walk*>(context);
            Value elementScratch, mappedScratch;
            self.visit(ViewStored(*self.access.element, element, elementScratch),
                       mapped ? ViewStored(*self.access.value, mapped, mappedScratch) : ValueView());
        });
    }
}

// Visits a value as an array: the elements of a list, the entries of a dictionary, the characters of a string, or any
// other value as the only element.
void VisitElements(const ValueView& value, const std::function<void(const ValueView&)>& visit) {
    if (value.Is<std::string>()) {
        const std::string& text = value.As<std::string>();
        for (size_t at = 0; at < text.size();) {
            const size_t start = at;
            DecodeUtf8(text, at);
            visit(ValueView::Of(text.substr(start, at - start)));
        }
    } else if (!IsCollection(value)) {
        visit(value);
    } else if (IsDictionary(value)) {
        VisitAll(value, [&](const ValueView& key, const ValueView& each) {
            visit(ValueView::Of(Array<Value>{Value(key), Value(each)}));
        });
    } else {
        VisitAll(value, [&](const ValueView& element, const ValueView&) { visit(element); });
    }
}

bool TryRead(const ValueView& value, std::string& result) {
    result = value.ToString();
    return true;
}
template<class T> bool TryRead(const ValueView& value, T& result) {
    if (&value.GetType() == &TypeOf<T>()) {
        result = value.As<T>();
        return true;
    }
    if constexpr (std::same_as<T, FixedPointNumber>) {
        return FixedPointNumber::TryParse(value.ToString(), result);
    } else if constexpr (std::same_as<T, bool>) {
        const std::string text = value.ToString();
        const std::string_view trimmed = Trim(text);
        result = trimmed == "1" || EqualsIgnoringCase(trimmed, "true");
        return result || trimmed == "0" || EqualsIgnoringCase(trimmed, "false");
    } else {
        const std::optional<T> number = TryParse<T>(value.ToString());
        if (number) result = *number;
        return number.has_value();
    }
}

template<class T> constexpr std::string_view cTargetName = "";
template<> constexpr std::string_view cTargetName<int64_t> = "long";
template<> constexpr std::string_view cTargetName<FixedPointNumber> = "FixedPointNumber";
template<> constexpr std::string_view cTargetName<bool> = "bool";

template<class T> Value AsScalar(const ValueView& value, const std::string*) {
    T result{};
    return !value.IsEmpty() && !IsCollection(value) && TryRead(value, result) ? Value(std::move(result)) : Value();
}

template<class T> Value RequireScalar(const ValueView& value, const std::string* where) {
    if (value.IsEmpty()) {
        if (std::same_as<T, std::string>) return {};
        if (!where) throw ArgumentNullException("val");
        throw InvalidOperationException("Json entry for key '" + *where + "' exists, but is null");
    }
    if (IsCollection(value)) throw InvalidOperationException("Expected a non collection value");
    T result{};
    if (TryRead(value, result)) return result;
    throw InvalidOperationException(
        where ? Format("Json entry '{0}' of type '{1}' could not convert value '{2}' to a {3}", *where,
                       value.GetType().Name(), value.ToString(), cTargetName<T>)
              : Format("Json value of type '{0}' could not convert '{1}' to a {2}", value.GetType().Name(),
                       value.ToString(), cTargetName<T>));
}

using Reader = Value (*)(const ValueView&, const std::string*);

Value KeepAsIs(const ValueView& value, const std::string*) { return Value(value); }

template<class T> T Element(const Value& converted) {
    if constexpr (std::same_as<T, Value>)
        return converted;
    else
        return converted.IsEmpty() ? T() : converted.As<T>();
}

template<class T, Reader Convert> Value ReadArray(const ValueView& value, const std::string*) {
    if (value.IsEmpty()) return {};
    Array<T> result;
    VisitElements(value, [&](const ValueView& element) { result.push_back(Element<T>(Convert(element, nullptr))); });
    return result;
}

// Returns the key as a string. If that isn't possible, throws if `isStrict` is true, otherwise returns nullopt to skip
// the entry.
std::optional<std::string> KeyOf(const ValueView& key, bool isStrict) {
    if (!key.IsEmpty() && !IsCollection(key)) return key.ToString();
    if (!isStrict) return {};
    if (key.IsEmpty()) throw InvalidOperationException("Null key found in map");
    throw InvalidOperationException(
        Format("Failed to convert key of type '{0}' to string with value '{1}'", key.GetType().Name(), key.ToString()));
}

template<class T, Reader Convert, bool IsStrict> Value ReadMap(const ValueView& value, const std::string* where) {
    if (value.IsEmpty()) {
        if (IsStrict && !where) throw ArgumentNullException("val");
        return {};
    }
    if (!IsDictionary(value)) return {};
    Dictionary<std::string, T> result;
    VisitAll(value, [&](const ValueView& key, const ValueView& each) {
        if (std::optional<std::string> name = KeyOf(key, IsStrict))
            result.Add(std::move(*name), Element<T>(Convert(each, nullptr)));
    });
    return result;
}

template<bool IsStrict> Value ReadJsonMap(const ValueView& value, const std::string* where) {
    if (value.IsEmpty()) {
        if (IsStrict && !where) throw ArgumentNullException("val");
        return {};
    }
    if (value.Is<JsonObject>()) return Value(value);
    if (!IsDictionary(value)) {
        if (!IsStrict) return {};
        throw InvalidOperationException(
            Format("Could not convert value of type '{0}' to a map", value.GetType().Name()));
    }
    JsonObject result;
    VisitAll(value, [&](const ValueView& key, const ValueView& each) {
        if (std::optional<std::string> name = KeyOf(key, IsStrict)) result.Edit().Add(std::move(*name), ToJson(each));
    });
    return result;
}

template<class T> constexpr const Storage* cOptional = &StorageOf<std::optional<T>>::cStorage;
template<class T> using MapOf = Dictionary<std::string, T>;

constexpr JsonConversion cConversions[] = {
    {"AsArray", cOptional<Array<Value>>, &ReadArray<Value, &KeepAsIs>, false},
    {"AsArrayOfStrings", cOptional<Array<std::string>>, &ReadArray<std::string, &AsScalar<std::string>>, false},
    {"AsArrayOfLongs", cOptional<Array<int64_t>>, &ReadArray<int64_t, &AsScalar<int64_t>>, false},
    {"AsArrayOfNumbers", cOptional<Array<FixedPointNumber>>, &ReadArray<FixedPointNumber, &AsScalar<FixedPointNumber>>,
     false},
    {"AsArrayOfBools", cOptional<Array<bool>>, &ReadArray<bool, &AsScalar<bool>>, false},
    {"AsMap", cOptional<JsonObject>, &ReadJsonMap<false>, false},
    {"AsMapOfStrings", cOptional<MapOf<std::string>>, &ReadMap<std::string, &AsScalar<std::string>, false>, false},
    {"AsMapOfLongs", cOptional<MapOf<int64_t>>, &ReadMap<int64_t, &AsScalar<int64_t>, false>, false},
    {"AsMapOfNumbers", cOptional<MapOf<FixedPointNumber>>,
     &ReadMap<FixedPointNumber, &AsScalar<FixedPointNumber>, false>, false},
    {"AsMapOfBools", cOptional<MapOf<bool>>, &ReadMap<bool, &AsScalar<bool>, false>, false},
    {"AsString", cOptional<std::string>, &AsScalar<std::string>, false},
    {"AsLong", cOptional<int64_t>, &AsScalar<int64_t>, false},
    {"AsNumber", cOptional<FixedPointNumber>, &AsScalar<FixedPointNumber>, false},
    {"AsBool", cOptional<bool>, &AsScalar<bool>, false},

    {"RequireArray", cOptional<Array<Value>>, &ReadArray<Value, &KeepAsIs>, true},
    {"RequireArrayOfStrings", cOptional<Array<std::string>>, &ReadArray<std::string, &RequireScalar<std::string>>,
     true},
    {"RequireArrayOfLongs", cOptional<Array<int64_t>>, &ReadArray<int64_t, &RequireScalar<int64_t>>, true},
    {"RequireArrayOfNumbers", cOptional<Array<FixedPointNumber>>,
     &ReadArray<FixedPointNumber, &RequireScalar<FixedPointNumber>>, true},
    {"RequireArrayOfBools", cOptional<Array<bool>>, &ReadArray<bool, &RequireScalar<bool>>, true},
    {"RequireMap", cOptional<JsonObject>, &ReadJsonMap<true>, true},
    {"RequireMapOfStrings", cOptional<MapOf<std::string>>, &ReadMap<std::string, &RequireScalar<std::string>, true>,
     true},
    {"RequireMapOfLongs", cOptional<MapOf<int64_t>>, &ReadMap<int64_t, &RequireScalar<int64_t>, true>, true},
    {"RequireMapOfNumbers", cOptional<MapOf<FixedPointNumber>>,
     &ReadMap<FixedPointNumber, &RequireScalar<FixedPointNumber>, true>, true},
    {"RequireMapOfBools", cOptional<MapOf<bool>>, &ReadMap<bool, &RequireScalar<bool>, true>, true},
    {"RequireString", cOptional<std::string>, &RequireScalar<std::string>, true},
    {"RequireLong", &StorageOf<int64_t>::cStorage, &RequireScalar<int64_t>, true},
    {"RequireNumber", &StorageOf<FixedPointNumber>::cStorage, &RequireScalar<FixedPointNumber>, true},
    {"RequireBool", &StorageOf<bool>::cStorage, &RequireScalar<bool>, true},
};

} // namespace

std::span<const JsonConversion> JsonConversions() { return cConversions; }

JsonValue ToJson(const ValueView& value) {
    if (value.IsEmpty()) return {};
    if (value.Is<JsonObject>()) return value.As<JsonObject>();
    if (value.Is<JsonArray>()) return value.As<JsonArray>();
    if (value.Is<bool>()) return value.As<bool>();
    if (value.Is<double>() || value.Is<float>() || value.Is<Decimal>()) return Core::ConvertTo<double>(value);
    if (value.Is<uint64_t>()) return value.As<uint64_t>();
    if (IsDictionary(value)) return ReadJsonMap<false>(value, nullptr).As<JsonObject>();
    if (IsCollection(value)) {
        JsonArray array;
        VisitElements(value, [&](const ValueView& element) { array.Add(ToJson(element)); });
        return array;
    }
    const bool isInteger = &value.GetType() != &TypeOf<FixedPointNumber>() && Core::IsNumericType(value.GetType()) &&
                           value.GetType().Kind() == TypeKind::Plain;
    return isInteger ? JsonValue(Core::ConvertTo<int64_t>(value)) : JsonValue(value.ToString());
}

} // namespace Qz::Express::GlobalContext
