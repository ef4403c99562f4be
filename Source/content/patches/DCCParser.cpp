#include "content/patches/DCCParser.h"

#include "content/compiler/ProtoSources.h"
#include "content/patches/Logger.h"

namespace DCC::Shared {

void DCCParser::AddJson(std::string_view json, const std::string& fileHash) {
    JsonValue document;
    try {
        document = JsonValue::Parse(json);
    } catch (const Exception&) {
        return Logger::LogError("Failed to deserialize json file: " + fileHash);
    }
    AddSource(fileHash, document.As<JsonObject>(), Types(), _rawData, &Logger::LogError);
}

void DCCParser::Execute(ProtoDataRoot& root, ProtoChanges& changes) {
    if (_rawData.IsEmpty()) return Logger::Log("Empty DCC content");
    Logger::Log("Parsing DCC content and append to existed ProtoDataRoot");
    try {
        if (!_compiler.CompileAndAdd(_rawData, root, changes))
            Logger::LogError("Failed to parse DCC: entries with errors were left out");
    } catch (...) {
        changes.Undo();
        Logger::LogError(Format("Failed to parse DCC: {0}", std::current_exception()));
    }
}

} // namespace DCC::Shared
