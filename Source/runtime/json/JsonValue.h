#pragma once
// A tree of JSON values. Objects keep their members in the order in which they were added.
//
//     JsonValue document = JsonValue::Parse(text);          // comments allowed; FormatException says where it fails
//     int64_t level = document["player"]["level"].As<int64_t>();    // another kind raises InvalidCastException
//     if (const std::string* name = document["name"].TryAs<std::string>()) …    // null for another kind
//     for (const auto& [key, value] : document.As<JsonObject>()) …
//
//     JsonObject reply{{"ok", true}, {"ids", JsonArray{1, 2}}};
//     reply.Set("level", 5);
//     reply.Edit("ids").Edit<JsonArray>().Add(3);
//     std::string text = JsonValue(reply).ToJson();
//
// A copy is a value of its own and costs nothing: what two trees have in common is shared until one of them changes it.
// Square brackets only read. References into a tree last until it is next changed or copied.
#include "runtime/collections/Dictionary.h"
#include "runtime/json/CopyOnWrite.h"

#include <concepts>
#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Qz {

class JsonValue;

class JsonArray {
public:
    JsonArray() noexcept;
    JsonArray(std::initializer_list<JsonValue> items);
    explicit JsonArray(std::vector<JsonValue> items);
    JsonArray(const JsonArray&) noexcept;
    JsonArray(JsonArray&&) noexcept;
    JsonArray& operator=(const JsonArray&) noexcept;
    JsonArray& operator=(JsonArray&&) noexcept;
    ~JsonArray();

    size_t Count() const;
    bool IsEmpty() const { return Count() == 0; }
    const JsonValue& operator[](size_t index) const; // IndexOutOfRangeException
    const JsonValue* begin() const;
    const JsonValue* end() const;

    std::vector<JsonValue>& Edit();
    void Add(JsonValue item);

    bool operator==(const JsonArray& other) const;

private:
    CopyOnWrite<std::vector<JsonValue>> _items;
};

using JsonMembers = Dictionary<std::string, JsonValue>;

class JsonObject {
public:
    JsonObject() noexcept;
    JsonObject(std::initializer_list<std::pair<const std::string, JsonValue>> members);
    JsonObject(const JsonObject&) noexcept;
    JsonObject(JsonObject&&) noexcept;
    JsonObject& operator=(const JsonObject&) noexcept;
    JsonObject& operator=(JsonObject&&) noexcept;
    ~JsonObject();

    size_t Count() const;
    bool IsEmpty() const { return Count() == 0; }
    const JsonValue* Find(std::string_view key) const; // null when absent
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }
    const JsonValue& operator[](std::string_view key) const; // a null value when absent
    JsonMembers::const_iterator begin() const;
    JsonMembers::const_iterator end() const;

    JsonMembers& Edit();
    JsonValue& Edit(std::string_view key) { return Edit()[key]; } // added as null when absent
    void Set(std::string_view key, JsonValue value);              // added, or written over in its place
    bool Remove(std::string_view key);                            // the others keep their order

    bool operator==(const JsonObject& other) const; // whatever the order

private:
    CopyOnWrite<JsonMembers> _members;
};

enum class JsonKind : uint8_t { Null, Bool, Integer, Unsigned, Double, Text, Array, Object };

struct JsonLimits {
    uint32_t depth = 256;
    size_t size = size_t{256} << 20;
};

class JsonValue {
public:
    JsonValue() noexcept;
    JsonValue(std::nullptr_t) noexcept;
    template<std::integral T> JsonValue(T value) noexcept {
        if constexpr (std::same_as<T, bool>)
            _data = value;
        else if (std::in_range<int64_t>(value))
            _data = static_cast<int64_t>(value);
        else
            _data = static_cast<uint64_t>(value);
    }
    JsonValue(double value) noexcept;
    JsonValue(const char* text);
    JsonValue(std::string_view text);
    JsonValue(std::string text);
    JsonValue(JsonArray array) noexcept;
    JsonValue(JsonObject object) noexcept;
    JsonValue(const JsonValue&) noexcept;
    JsonValue(JsonValue&&) noexcept;
    JsonValue& operator=(const JsonValue&) noexcept;
    JsonValue& operator=(JsonValue&&) noexcept;
    ~JsonValue();

    static JsonValue Parse(std::string_view text, JsonLimits limits = {});
    std::string ToJson(bool indented = false) const;
    std::string ToString() const { return ToJson(); }

    JsonKind Kind() const noexcept { return static_cast<JsonKind>(_data.index()); }
    bool IsNull() const noexcept { return Kind() == JsonKind::Null; }

    // T says what the value is, without conversions: bool, int64_t, uint64_t (only for what int64_t can't hold),
    // double, std::string, JsonArray or JsonObject.
    template<class T> bool Is() const noexcept { return TryAs<T>() != nullptr; }
    template<class T> const T* TryAs() const noexcept {
        if constexpr (std::same_as<T, std::string>)
            return TryText();
        else
            return std::get_if<T>(&_data);
    }
    template<class T> const T& As() const {
        const T* value = TryAs<T>();
        if (!value) RaiseWrongKind(cKindOf<T>);
        return *value;
    }
    // An array or object, to change it in place.
    template<class T> T& Edit() {
        static_assert(std::same_as<T, JsonArray> || std::same_as<T, JsonObject>);
        return const_cast<T&>(As<T>());
    }

    const JsonValue& operator[](std::string_view key) const; // a null value when absent, or when this is no object

    bool operator==(const JsonValue& other) const;

private:
    using SharedText = CopyOnWrite<std::string>;
    using Data = std::variant<std::monostate, bool, int64_t, uint64_t, double, SharedText, JsonArray, JsonObject>;

    template<class T> static constexpr JsonKind cKindOf = JsonKind::Null;

    const std::string* TryText() const noexcept;
    [[noreturn]] void RaiseWrongKind(JsonKind wanted) const;

    Data _data;
};

template<> inline constexpr JsonKind JsonValue::cKindOf<bool> = JsonKind::Bool;
template<> inline constexpr JsonKind JsonValue::cKindOf<int64_t> = JsonKind::Integer;
template<> inline constexpr JsonKind JsonValue::cKindOf<uint64_t> = JsonKind::Unsigned;
template<> inline constexpr JsonKind JsonValue::cKindOf<double> = JsonKind::Double;
template<> inline constexpr JsonKind JsonValue::cKindOf<std::string> = JsonKind::Text;
template<> inline constexpr JsonKind JsonValue::cKindOf<JsonArray> = JsonKind::Array;
template<> inline constexpr JsonKind JsonValue::cKindOf<JsonObject> = JsonKind::Object;

// What a kind is called in messages.
std::string_view NameOf(JsonKind kind) noexcept;

} // namespace Qz
