#include "service/Records.h"

#include "engine/device/Files.h"
#include "runtime/io/Files.h"

namespace Brackwen::Client::Testing {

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
    for (const auto& [name, before] : std::exchange(_before, {}))
        Engine::WriteFileWhole(FileOf(name), JsonValue(_documents.At(name)).ToJson());
}

void Records::Undo() {
    for (auto& [name, before] : std::exchange(_before, {})) _documents.At(name) = before;
}

} // namespace Brackwen::Client::Testing
