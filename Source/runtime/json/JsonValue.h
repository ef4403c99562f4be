#pragma once
// A tree of JSON values. Objects keep their members in insertion order.
//
//     JsonValue document = JsonValue::Parse(text);          // allows comments; FormatException has the error position
//     int64_t level = document["player"]["level"].As<int64_t>();    // throws InvalidCastException for another kind
//     if (const std::string* name = document["name"].TryAs<std::string>()) …    // null for another kind
//     for (const auto& [key, value] : document.As<JsonObject>()) …
//
//     JsonObject reply{{"ok", true}, {"ids", JsonArray{1, 2}}};
//     reply.Set("level", 5);
//     reply.Edit("ids").Edit<JsonArray>().Add(3);
//     std::string text = JsonValue(reply).ToJson();
//
// Copies are cheap and independent: trees share their common data until one of them is changed. `operator[]` never adds
// a member. References into a tree are valid until the tree is changed or copied. Invalid UTF-8 and lone surrogates in
// a document are read as U+FFFD.
#include "runtime/collections/Dictionary.h"
#include "runtime/json/CopyOnWrite.h"

#include <concepts>
#include <cstddef>
#include <cstring>
#include <initializer_list>
#include <string>
#include <string_view>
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
    const JsonValue& operator[](size_t index) const; // throws IndexOutOfRangeException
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
    const JsonValue* Find(std::string_view key) const; // null if there is no such member
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }
    const JsonValue& operator[](std::string_view key) const; // a JSON null if there is no such member
    JsonMembers::const_iterator begin() const;
    JsonMembers::const_iterator end() const;

    JsonMembers& Edit();
    JsonValue& Edit(std::string_view key);           // adds the member as null if it doesn't exist
    void Set(std::string_view key, JsonValue value); // new members come last; existing ones keep their position
    bool Remove(std::string_view key);               // the other members keep their order

    bool operator==(const JsonObject& other) const; // ignores the order of the members

private:
    CopyOnWrite<JsonMembers> _members;
};

enum class JsonKind : uint8_t { Null, Bool, Integer, Unsigned, Double, Text, Array, Object };

// Limits for parsing a document. With the default depth, a tree can be parsed and destroyed on the small thread stacks
// of phones.
struct JsonLimits {
    uint32_t depth = 256;
    bool uniqueNames = false; // true: rejects repeated names; false: the last member with a name counts
    size_t size = size_t{256} << 20;
};

class JsonValue {
public:
    JsonValue() noexcept {}
    JsonValue(std::nullptr_t) noexcept {}
    template<std::integral T> JsonValue(T value) noexcept {
        if constexpr (std::same_as<T, bool>) {
            _kind = JsonKind::Bool;
            _payload.boolean = value;
        } else {
            _kind = std::in_range<int64_t>(value) ? JsonKind::Integer : JsonKind::Unsigned;
            _payload.integer = static_cast<int64_t>(value); // both kinds store the same bits
        }
    }
    JsonValue(double value) noexcept : _kind(JsonKind::Double) { _payload.number = value; }
    JsonValue(const char* text);
    JsonValue(std::string_view text);
    JsonValue(std::string text);
    JsonValue(JsonArray array) noexcept;
    JsonValue(JsonObject object) noexcept;
    JsonValue(const JsonValue& other) noexcept;
    JsonValue(JsonValue&& other) noexcept { Swap(other); }
    JsonValue& operator=(const JsonValue& other) noexcept { return *this = JsonValue(other); }
    JsonValue& operator=(JsonValue&& given) noexcept {
        JsonValue other(std::move(given));
        Swap(other);
        return *this;
    }
    ~JsonValue() {
        if (_kind >= JsonKind::Text) Release();
    }

    static JsonValue Parse(std::string_view text, JsonLimits limits = {});
    std::string ToJson(bool indented = false) const;
    std::string ToString() const { return ToJson(); }

    JsonKind Kind() const noexcept { return _kind; }
    bool IsNull() const noexcept { return Kind() == JsonKind::Null; }

    // T is the exact type of the value, without conversions: bool, int64_t, uint64_t (only for numbers that int64_t
    // can't hold), double, std::string, JsonArray or JsonObject.
    template<class T> bool Is() const noexcept { return TryAs<T>() != nullptr; }
    template<class T> const T* TryAs() const noexcept {
        if (_kind != cKindOf<T>) return nullptr;
        if constexpr (std::same_as<T, std::string>)
            return &_payload.text.Get();
        else
            return static_cast<const T*>(static_cast<const void*>(&_payload));
    }
    template<class T> const T& As() const {
        const T* value = TryAs<T>();
        if (!value) RaiseWrongKind(cKindOf<T>);
        return *value;
    }
    // Returns the array or object in this value, to be changed in place.
    template<class T> T& Edit() {
        static_assert(std::same_as<T, JsonArray> || std::same_as<T, JsonObject>);
        return const_cast<T&>(As<T>());
    }

    const JsonValue& operator[](std::string_view key) const; // a JSON null if this isn't an object with that member

    bool operator==(const JsonValue& other) const;

private:
    // `_kind` determines which member is active. All members may be moved with memcpy.
    union Payload {
        Payload() noexcept : integer(0) {}
        ~Payload() {}
        bool boolean;
        int64_t integer;
        double number;
        CopyOnWrite<std::string> text;
        JsonArray array;
        JsonObject object;
    };

    template<class T> static const JsonKind cKindOf;

    void Swap(JsonValue& other) noexcept {
        std::byte own[sizeof(Payload)];
        std::memcpy(own, static_cast<void*>(&_payload), sizeof own);
        std::memcpy(static_cast<void*>(&_payload), static_cast<void*>(&other._payload), sizeof own);
        std::memcpy(static_cast<void*>(&other._payload), own, sizeof own);
        std::swap(_kind, other._kind);
    }
    void Release() noexcept;
    [[noreturn]] void RaiseWrongKind(JsonKind wanted) const;

    Payload _payload;
    JsonKind _kind = JsonKind::Null;
};

template<> inline constexpr JsonKind JsonValue::cKindOf<bool> = JsonKind::Bool;
template<> inline constexpr JsonKind JsonValue::cKindOf<int64_t> = JsonKind::Integer;
template<> inline constexpr JsonKind JsonValue::cKindOf<uint64_t> = JsonKind::Unsigned;
template<> inline constexpr JsonKind JsonValue::cKindOf<double> = JsonKind::Double;
template<> inline constexpr JsonKind JsonValue::cKindOf<std::string> = JsonKind::Text;
template<> inline constexpr JsonKind JsonValue::cKindOf<JsonArray> = JsonKind::Array;
template<> inline constexpr JsonKind JsonValue::cKindOf<JsonObject> = JsonKind::Object;

// Returns the name of a kind, for error messages.
std::string_view NameOf(JsonKind kind) noexcept;

} // namespace Qz
