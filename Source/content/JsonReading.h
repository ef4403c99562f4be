#pragma once
// Tracks which values of a JSON document are used while a content object is created from it. All nodes of the document
// share one JsonReading.
//
//     JsonReading reading(&services);
//     JsonNode root(document, "zidor_rooms.london", &reading);
//     room->InitFromJsonNode(services, root);
//     reading.RequireAllUsed(root);       // throws "Some JSON data was not used:" with the paths
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

class ProtoParsingServices;

class JsonReading {
public:
    // Keys that are meant for the compiler. Content classes don't read them, so they always count as used.
    static constexpr std::string_view cTemplateKey = "_template_", cImportKey = "_import_";

    explicit JsonReading(ProtoParsingServices* services = nullptr) : _services(services) {}

    ProtoParsingServices& Services() const; // throws if the JsonReading was created without services

    void MarkEntered(const JsonValue& value) { _used.TryAdd(&value, Use::Entered); }
    void MarkUsed(const JsonValue& value) { _used[&value] = Use::Whole; }
    // Records why a value can't be read.
    void Refuse(const JsonValue& value, std::string reason) { _refused[&value] = std::move(reason); }
    bool IsRefused(const JsonValue& value) const { return _refused.Contains(&value); }
    // Throws InvalidOperationException if any value is unused.
    void RequireAllUsed(const JsonNode& root) const;

private:
    enum class Use : uint8_t { Entered, Whole };

    void FindUnused(const JsonValue& container, const std::string& path, std::string& unused) const;
    void CheckUse(const JsonValue& value, const std::string& path, std::string& unused) const;

    ProtoParsingServices* _services;
    Dictionary<const JsonValue*, Use> _used;
    Dictionary<const JsonValue*, std::string> _refused;
};

// Reads the value of a node that wasn't entered yet. An empty list or object in place of a plain value stays unused,
// because it has no children that could be reported instead.
bool ReadChild(const JsonNode& child, const Storage& storage, void* at);

// Returns the path of a child, or of an array element, of the value at `path`.
std::string AppendToJsonPath(std::string_view path, std::string_view key);
std::string AppendToJsonPath(std::string_view path, int32_t index);

} // namespace Qz::DeferredSim
