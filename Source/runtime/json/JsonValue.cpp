#include "runtime/json/JsonValue.h"

#include "runtime/Exception.h"

namespace Qz {

JsonValue::JsonValue() noexcept = default;
JsonValue::JsonValue(std::nullptr_t) noexcept {}
JsonValue::JsonValue(double value) noexcept : _data(value) {}
JsonValue::JsonValue(const char* text) : JsonValue(std::string(text)) {}
JsonValue::JsonValue(std::string_view text) : JsonValue(std::string(text)) {}
JsonValue::JsonValue(std::string text) : _data(SharedText(std::move(text))) {}
JsonValue::JsonValue(JsonArray array) noexcept : _data(std::move(array)) {}
JsonValue::JsonValue(JsonObject object) noexcept : _data(std::move(object)) {}
JsonValue::JsonValue(const JsonValue&) noexcept = default;
JsonValue::JsonValue(JsonValue&&) noexcept = default;
JsonValue& JsonValue::operator=(const JsonValue&) noexcept = default;
JsonValue& JsonValue::operator=(JsonValue&&) noexcept = default;
JsonValue::~JsonValue() = default;

const std::string* JsonValue::TryText() const noexcept {
    const SharedText* text = std::get_if<SharedText>(&_data);
    return text ? &text->Get() : nullptr;
}

const JsonValue& JsonValue::operator[](std::string_view key) const {
    static const JsonObject sNone;
    const JsonObject* object = TryAs<JsonObject>();
    return (object ? *object : sNone)[key];
}

bool JsonValue::operator==(const JsonValue& other) const {
    if (Kind() != other.Kind()) return false;
    if (const std::string* text = TryText()) return *text == *other.TryText();
    return std::visit(
        [&]<class T>(const T& value) {
            if constexpr (std::same_as<T, SharedText>)
                return false;
            else
                return value == std::get<T>(other._data);
        },
        _data);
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
