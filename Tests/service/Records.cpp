#include "service/Records.h"

#include "engine/device/KeptFiles.h"

namespace Brackwen::Client::Testing {

Records::Records(std::string folder) : _folder(std::move(folder)) { Engine::FinishWriting(_folder); }

// Returns the document. If its file is damaged, throws an IOException until the file has been repaired by hand, so that
// the players' data isn't overwritten.
JsonObject& Records::Find(const std::string& name) {
    if (JsonObject* known = _documents.Find(name)) return *known;
    JsonObject document;
    const std::string file = _folder + "/" + FileOf(name);
    try {
        if (const auto text = Engine::ReadIfThere(file)) document = JsonValue::Parse(*text).As<JsonObject>();
    } catch (const Exception& e) {
        throw IOException(file + " is damaged: " + e.Message());
    }
    return _documents[name] = std::move(document);
}

JsonObject& Records::Edit(const std::string& name) {
    JsonObject& document = Find(name);
    _before.TryAdd(name, document);
    return document;
}

void Records::Save() {
    JsonObject texts;
    for (const auto& [name, before] : _before) texts.Set(FileOf(name), JsonValue(_documents.At(name)).ToJson());
    Engine::WriteFilesTogether(_folder, texts);
    _before = {};
}

void Records::Undo() {
    for (auto& [name, before] : std::exchange(_before, {})) _documents.At(name) = before;
}

} // namespace Brackwen::Client::Testing
