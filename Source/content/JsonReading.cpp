#include "content/JsonReading.h"

#include "runtime/text/Text.h"

namespace Qz::DeferredSim {

bool ReadChild(const JsonNode& child, const Storage& storage, void* at) {
    const bool isRead = child.Read(storage, at);
    JsonReading* reading = child.Reading();
    if (!reading || child.IsNullData()) return isRead;
    const bool isMistake = !isRead && child.IsEmpty() && !storage.elements && reading->IsRefused(child.Value());
    if (!isMistake) reading->MarkEntered(child.Value());
    return isRead;
}

std::string AppendToJsonPath(std::string_view path, std::string_view key) {
    std::string result;
    result.reserve(path.size() + 1 + key.size());
    result += path;
    if (!path.empty()) result += '.';
    return result += key;
}
std::string AppendToJsonPath(std::string_view path, int32_t index) {
    return std::string(path) + '[' + TextOf(index) + ']';
}

ProtoParsingServices& JsonReading::Services() const {
    if (!_services) throw InvalidOperationException("Content can't be read from JSON without parsing services.");
    return *_services;
}

void JsonReading::RequireAllUsed(const JsonNode& root) const {
    const Use* use = _used.Find(&root.Value());
    if (use && *use == Use::Whole) return;
    std::string unused;
    FindUnused(root.Value(), root.JsonPath(), unused);
    if (!unused.empty()) throw InvalidOperationException("Some JSON data was not used:\n" + unused);
}

void JsonReading::FindUnused(const JsonValue& container, const std::string& path, std::string& unused) const {
    if (const auto* object = container.TryAs<JsonObject>()) {
        for (const auto& [key, value] : *object)
            if (key != cTemplateKey && key != cImportKey) CheckUse(value, AppendToJsonPath(path, key), unused);
    } else if (const auto* array = container.TryAs<JsonArray>()) {
        for (size_t i = 0; i < array->Count(); ++i)
            CheckUse((*array)[i], AppendToJsonPath(path, static_cast<int32_t>(i)), unused);
    }
}

void JsonReading::CheckUse(const JsonValue& value, const std::string& path, std::string& unused) const {
    const Use* use = _used.Find(&value);
    if (!use) {
        const std::string* reason = _refused.Find(&value);
        unused += path + (reason ? ": " + *reason : "") + '\n';
    } else if (*use == Use::Entered) {
        FindUnused(value, path, unused);
    }
}

} // namespace Qz::DeferredSim
