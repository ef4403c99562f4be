#pragma once
// A value in the JSON of a content object, together with its path. Content classes read their fields from nodes:
//
//     json.GetValue("quantity", _quantity);               // on failure, returns false and keeps the field
//     json.GetValue("include_if", _includeIf);            // any type listed in JsonReaders.h
//     for (const JsonNode& jackpot : json.GetArrayAsObjects("jackpots")) …
//     for (const auto& [name, child] : json.GetChild("tabs").ChildNodes()) …
//
// Every value that is read, and every object or array that is entered, is marked as used. JsonReading then finds unused
// values, such as misspelled keys.
//
// A node points into its document, so the document must outlive the node.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

namespace Qz::DeferredSim {

class JsonReading;
class ProtoParsingServices;

class JsonNode {
public:
    JsonNode() noexcept; // a node without a value
    JsonNode(const JsonValue& value, std::string jsonPath, JsonReading* reading = nullptr);

    const JsonValue& Value() const noexcept { return *_value; }
    const std::string& JsonPath() const noexcept { return _jsonPath; }
    std::string_view Name() const noexcept; // the part of the path after the last dot
    JsonReading* Reading() const noexcept { return _reading; }
    ProtoParsingServices& Services() const; // throws if the node was created without services

    bool IsArray() const noexcept { return _value->Is<JsonArray>(); }
    bool IsDictionary() const noexcept { return _value->Is<JsonObject>(); }
    bool IsNullObject() const noexcept { return _value->IsNull(); }
    bool IsNullData() const noexcept { return !IsArray() && !IsDictionary(); }
    bool IsNotEmpty() const { return ChildNodesCount() + ChildNodesArrayCount() > 0; }
    bool IsEmpty() const { return !IsNotEmpty(); }

    // The children of an object. Any other value has none.
    int32_t ChildNodesCount() const;
    std::vector<std::string_view> ChildNames() const;
    std::vector<std::pair<std::string_view, JsonNode>> ChildNodes() const;
    bool ContainsChild(std::string_view key) const; // true even if the child's value is null
    bool TryGetChild(std::string_view key, JsonNode& node) const;
    JsonNode GetChild(std::string_view key) const; // a node without a value if there is no such child

    // The elements of an array.
    int32_t ChildNodesArrayCount() const;
    std::vector<JsonNode> ChildNodesArray() const;
    std::vector<JsonNode> GetArrayAsObjects(std::string_view key) const { return GetChild(key).ChildNodesArray(); }
    bool TryGetChild(int32_t index, JsonNode& node) const;
    JsonNode GetChild(int32_t index) const;

    // Returns false if the value can't be read. In that case, `result` is left unchanged, except that a list is
    // cleared.
    template<class T> bool GetValue(T& result) const { return Read(StorageOf<T>::cStorage, &result); }
    template<class T> bool GetValue(std::string_view key, T& result) const {
        return Read(key, StorageOf<T>::cStorage, &result);
    }
    template<class T> bool GetValue(int32_t index, T& result) const {
        JsonNode node;
        return TryGetChild(index, node) && node.GetValue(result);
    }
    // Like GetValue(), but for a variable whose type is known only at run time.
    bool Read(const Storage& storage, void* at) const;
    bool Read(std::string_view key, const Storage& storage, void* at) const;

    void MarkUsed() const;                              // also marks everything inside the value
    std::string ToJson(bool prettyPrint = false) const; // "null" if the value isn't an object

private:
    JsonNode ChildAt(std::string_view key, const JsonValue& value) const;
    JsonNode ChildAt(int32_t index, const JsonValue& value) const;

    const JsonValue* _value;
    JsonReading* _reading = nullptr;
    std::string _jsonPath;
};

} // namespace Qz::DeferredSim
