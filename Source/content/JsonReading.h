#pragma once
// A JsonReading is shared by all nodes of a document while a content object is created from them.
//
//     JsonReading reading(&services);
//     JsonNode root(document, "zidor_rooms.london", &reading);
//     room->InitFromJsonNode(services, root);
//     reading.RequireAllUsed(root);       // "Some JSON data was not used:" and the paths
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

class ProtoParsingServices;

class JsonReading {
public:
    // These keys are for the compiler. Content classes don't read them, so they always count as used.
    static constexpr std::string_view cTemplateKey = "_template_", cImportKey = "_import_";

    explicit JsonReading(ProtoParsingServices* services = nullptr) : _services(services) {}

    ProtoParsingServices& Services() const; // throws if the reading was made without services

    void MarkEntered(const JsonValue& value) { _used.TryAdd(&value, Use::Entered); }
    void MarkUsed(const JsonValue& value) { _used[&value] = Use::Whole; }
    // Records why a value can't be read.
    void Refuse(const JsonValue& value, std::string reason) { _refused[&value] = std::move(reason); }
    // Throws InvalidOperationException if a value wasn't read.
    void RequireAllUsed(const JsonNode& root) const;

private:
    enum class Use : uint8_t { Entered, Whole };

    void FindUnused(const JsonValue& container, const std::string& path, std::string& unused) const;
    void CheckUse(const JsonValue& value, const std::string& path, std::string& unused) const;

    ProtoParsingServices* _services;
    Dictionary<const JsonValue*, Use> _used;
    Dictionary<const JsonValue*, std::string> _refused;
};

// These return the path of a child, or of an element, of the value at `path`.
std::string AppendToJsonPath(std::string_view path, std::string_view key);
std::string AppendToJsonPath(std::string_view path, int32_t index);

} // namespace Qz::DeferredSim
