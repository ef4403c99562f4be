#include "runtime/json/JsonValue.h"

#include "runtime/Exception.h"

#include <memory>

namespace Qz {

JsonValue::JsonValue(const char* text) : JsonValue(std::string(text)) {}
JsonValue::JsonValue(std::string_view text) : JsonValue(std::string(text)) {}
JsonValue::JsonValue(std::string text) {
    std::construct_at(&_payload.text, std::move(text));
    _kind = JsonKind::Text;
}
JsonValue::JsonValue(JsonArray array) noexcept : _kind(JsonKind::Array) {
    std::construct_at(&_payload.array, std::move(array));
}
JsonValue::JsonValue(JsonObject object) noexcept : _kind(JsonKind::Object) {
    std::construct_at(&_payload.object, std::move(object));
}

JsonValue::JsonValue(const JsonValue& other) noexcept : _kind(other._kind) {
    switch (_kind) {
    case JsonKind::Text: std::construct_at(&_payload.text, other._payload.text); break;
    case JsonKind::Array: std::construct_at(&_payload.array, other._payload.array); break;
    case JsonKind::Object: std::construct_at(&_payload.object, other._payload.object); break;
    default: _payload.integer = other._payload.integer;
    }
}

void JsonValue::Release() noexcept {
    switch (_kind) {
    case JsonKind::Text: return std::destroy_at(&_payload.text);
    case JsonKind::Array: return std::destroy_at(&_payload.array);
    case JsonKind::Object: return std::destroy_at(&_payload.object);
    default: return;
    }
}

const JsonValue& JsonValue::operator[](std::string_view key) const {
    static const JsonObject sNone;
    const JsonObject* object = TryAs<JsonObject>();
    return (object ? *object : sNone)[key];
}

bool JsonValue::operator==(const JsonValue& other) const {
    if (_kind != other._kind) return false;
    switch (_kind) {
    case JsonKind::Null: return true;
    case JsonKind::Bool: return _payload.boolean == other._payload.boolean;
    case JsonKind::Integer:
    case JsonKind::Unsigned: return _payload.integer == other._payload.integer;
    case JsonKind::Double: return _payload.number == other._payload.number;
    case JsonKind::Text: return _payload.text.Get() == other._payload.text.Get();
    case JsonKind::Array: return _payload.array == other._payload.array;
    case JsonKind::Object: return _payload.object == other._payload.object;
    }
    return false;
}

std::string_view NameOf(JsonKind kind) noexcept {
    static constexpr std::string_view cNames[] = {"null",   "boolean", "integer", "unsigned integer",
                                                  "double", "text",    "array",   "object"};
    return cNames[static_cast<size_t>(kind)];
}

void JsonValue::RaiseWrongKind(JsonKind wanted) const {
    constexpr size_t cShown = 60;
    std::string message = "A JSON value of type ";
    message.append(NameOf(wanted)).append(" is needed here, not ").append(NameOf(Kind()));
    if (std::string text = Kind() < JsonKind::Array ? ToJson() : ""; !text.empty() && text.size() <= cShown)
        message += " " + text;
    throw InvalidCastException(message + ".");
}

JsonArray::JsonArray() noexcept = default;
JsonArray::JsonArray(std::initializer_list<JsonValue> items) : _items(std::vector<JsonValue>(items)) {}
JsonArray::JsonArray(std::vector<JsonValue> items) : _items(std::move(items)) {}
JsonArray::JsonArray(const JsonArray&) noexcept = default;
JsonArray::JsonArray(JsonArray&&) noexcept = default;
JsonArray& JsonArray::operator=(const JsonArray&) noexcept = default;
JsonArray& JsonArray::operator=(JsonArray&&) noexcept = default;
JsonArray::~JsonArray() = default;

size_t JsonArray::Count() const { return _items.Get().size(); }
const JsonValue* JsonArray::begin() const { return _items.Get().data(); }
const JsonValue* JsonArray::end() const { return begin() + Count(); }
std::vector<JsonValue>& JsonArray::Edit() { return _items.Edit(); }
void JsonArray::Add(JsonValue item) { _items.Edit().push_back(std::move(item)); }

const JsonValue& JsonArray::operator[](size_t index) const {
    if (index >= Count()) throw IndexOutOfRangeException();
    return _items.Get()[index];
}

bool JsonArray::operator==(const JsonArray& other) const {
    return _items.SharesWith(other._items) || _items.Get() == other._items.Get();
}

} // namespace Qz
