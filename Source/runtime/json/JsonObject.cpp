#include "runtime/json/JsonValue.h"

namespace Qz {

JsonObject::JsonObject() noexcept = default;
JsonObject::JsonObject(std::initializer_list<std::pair<const std::string, JsonValue>> members) : _members(members) {}
JsonObject::JsonObject(const JsonObject&) noexcept = default;
JsonObject::JsonObject(JsonObject&&) noexcept = default;
JsonObject& JsonObject::operator=(const JsonObject&) noexcept = default;
JsonObject& JsonObject::operator=(JsonObject&&) noexcept = default;
JsonObject::~JsonObject() = default;

size_t JsonObject::Count() const { return static_cast<size_t>(_members.Get().Count()); }
const JsonValue* JsonObject::Find(std::string_view key) const { return _members.Get().Find(key); }
JsonMembers::const_iterator JsonObject::begin() const { return _members.Get().begin(); }
JsonMembers::const_iterator JsonObject::end() const { return _members.Get().end(); }

const JsonValue& JsonObject::operator[](std::string_view key) const {
    static const JsonValue sNull;
    const JsonValue* value = Find(key);
    return value ? *value : sNull;
}

JsonMembers& JsonObject::Edit() { return _members.Edit(); }
JsonValue& JsonObject::Edit(std::string_view key) { return _members.Edit()[key]; }
void JsonObject::Set(std::string_view key, JsonValue value) { Edit(key) = std::move(value); }
bool JsonObject::Remove(std::string_view key) { return Contains(key) && Edit().Remove(key); }

bool JsonObject::operator==(const JsonObject& other) const {
    return _members.SharesWith(other._members) || _members.Get() == other._members.Get();
}

} // namespace Qz
