#include "service/Records.h"

#include "engine/device/Files.h"
#include "runtime/io/Files.h"

#include <filesystem>

namespace Brackwen::Client::Testing {

static constexpr const char* cChanges = "/changes"; // there while several files are written

Records::Records(std::string folder) : _folder(std::move(folder)) {
    if (FileExists(_folder + cChanges)) Write(JsonValue::Parse(ReadTextFile(_folder + cChanges)).As<JsonObject>());
}

void Records::Write(const JsonObject& documents) const {
    for (const auto& [name, document] : documents) Engine::WriteFileWhole(FileOf(name), document.ToJson());
    std::filesystem::remove(_folder + cChanges);
}

JsonObject& Records::Find(const std::string& name) {
    if (JsonObject* known = _documents.Find(name)) return *known;
    JsonObject& document = _documents[name];
    if (FileExists(FileOf(name))) document = JsonValue::Parse(ReadTextFile(FileOf(name))).As<JsonObject>();
    return document;
}

JsonObject& Records::Edit(const std::string& name) {
    JsonObject& document = Find(name);
    _before.TryAdd(name, document);
    return document;
}

void Records::Keep() {
    JsonObject changes;
    for (const auto& [name, before] : std::exchange(_before, {})) changes.Set(name, _documents.At(name));
    if (changes.Count() > 1) Engine::WriteFileWhole(_folder + cChanges, JsonValue(changes).ToJson());
    Write(changes);
}

void Records::Undo() {
    for (auto& [name, before] : std::exchange(_before, {})) _documents.At(name) = before;
}

} // namespace Brackwen::Client::Testing
