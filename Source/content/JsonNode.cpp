#include "content/JsonNode.h"

#include "content/JsonReading.h"

namespace Qz::DeferredSim {

static const JsonValue sNothing;

JsonNode::JsonNode() noexcept : _value(&sNothing) {}
JsonNode::JsonNode(const JsonValue& value, std::string jsonPath, JsonReading* reading)
    : _value(&value), _reading(reading), _jsonPath(std::move(jsonPath)) {}

std::string_view JsonNode::Name() const noexcept {
    return std::string_view(_jsonPath).substr(_jsonPath.rfind('.') + 1);
}

ProtoParsingServices& JsonNode::Services() const { return _reading ? _reading->Services() : JsonReading().Services(); }

JsonNode JsonNode::ChildAt(std::string_view key, const JsonValue& value) const {
    JsonNode child(value, AppendToJsonPath(_jsonPath, key), _reading);
    if (_reading && !child.IsNullData()) _reading->MarkEntered(value);
    return child;
}
JsonNode JsonNode::ChildAt(int32_t index, const JsonValue& value) const {
    JsonNode child(value, AppendToJsonPath(_jsonPath, index), _reading);
    if (_reading && !child.IsNullData()) _reading->MarkEntered(value);
    return child;
}

int32_t JsonNode::ChildNodesCount() const {
    const auto* object = _value->TryAs<JsonObject>();
    return object ? static_cast<int32_t>(object->Count()) : 0;
}
std::vector<std::string_view> JsonNode::ChildNames() const {
    std::vector<std::string_view> names;
    if (const auto* object = _value->TryAs<JsonObject>())
        for (const auto& [key, value] : *object) names.push_back(key);
    return names;
}
std::vector<std::pair<std::string_view, JsonNode>> JsonNode::ChildNodes() const {
    std::vector<std::pair<std::string_view, JsonNode>> nodes;
    if (const auto* object = _value->TryAs<JsonObject>())
        for (const auto& [key, value] : *object) nodes.emplace_back(key, ChildAt(key, value));
    return nodes;
}
bool JsonNode::ContainsChild(std::string_view key) const {
    const auto* object = _value->TryAs<JsonObject>();
    return object && object->Contains(key);
}
bool JsonNode::TryGetChild(std::string_view key, JsonNode& node) const {
    const auto* object = _value->TryAs<JsonObject>();
    const JsonValue* value = object ? object->Find(key) : nullptr;
    node = value ? ChildAt(key, *value) : JsonNode();
    return value;
}
JsonNode JsonNode::GetChild(std::string_view key) const {
    JsonNode node;
    TryGetChild(key, node);
    return node;
}

int32_t JsonNode::ChildNodesArrayCount() const {
    const auto* array = _value->TryAs<JsonArray>();
    return array ? static_cast<int32_t>(array->Count()) : 0;
}
std::vector<JsonNode> JsonNode::ChildNodesArray() const {
    std::vector<JsonNode> nodes;
    for (int32_t i = 0; i < ChildNodesArrayCount(); ++i) nodes.push_back(GetChild(i));
    return nodes;
}
bool JsonNode::TryGetChild(int32_t index, JsonNode& node) const {
    const bool isThere = index >= 0 && index < ChildNodesArrayCount();
    node = isThere ? ChildAt(index, _value->As<JsonArray>()[static_cast<size_t>(index)]) : JsonNode();
    return isThere;
}
JsonNode JsonNode::GetChild(int32_t index) const {
    JsonNode node;
    TryGetChild(index, node);
    return node;
}

bool JsonNode::Read(std::string_view key, const Storage& storage, void* at) const {
    const auto* object = _value->TryAs<JsonObject>();
    if (const JsonValue* value = object ? object->Find(key) : nullptr)
        return ReadChild(JsonNode(*value, AppendToJsonPath(_jsonPath, key), _reading), storage, at);
    if (storage.resize) storage.elements->clear(at);
    return false;
}

void JsonNode::MarkUsed() const {
    if (_reading) _reading->MarkUsed(*_value);
}

std::string JsonNode::ToJson(bool prettyPrint) const { return IsDictionary() ? _value->ToJson(prettyPrint) : "null"; }

} // namespace Qz::DeferredSim
