#include "session/offline/OfflineRemoteState.h"

#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"

#include <filesystem>

namespace Brackwen::Client {

namespace fs = std::filesystem;

// Has both parts of a state while they are written. It is there after a crash in the middle of that.
static constexpr std::string_view cJournalFileName = "offline_changes.json";

static std::string In(const std::string& folder, std::string_view name) { return fs::path(folder) / name; }

static std::optional<std::string> SafeRead(const std::string& path) {
    if (!FileExists(path)) return {};
    return ReadTextFile(path);
}

static std::optional<JsonObject> ReadObject(const std::string& path) {
    const std::optional<std::string> text = SafeRead(path);
    if (!text) return {};
    try {
        return JsonValue::Parse(*text).As<JsonObject>();
    } catch (const Exception& e) {
        QzLogger::LogError("RemoteSim", "{0} is lost: {1}", path, e.Message());
        return {};
    }
}

static void WriteFiles(const std::string& folder, const OfflineRemoteState& state) {
    if (state.EncodedGameState)
        Engine::WriteFileWhole(In(folder, OfflineRemoteState::cGameStateFileName), *state.EncodedGameState);
    if (state.SharedDocuments)
        Engine::WriteFileWhole(In(folder, OfflineRemoteState::cSharedDocFileName),
                               JsonValue(*state.SharedDocuments).ToJson(true));
}

namespace {

// Goes also when the writing fails: later states must not be undone by it.
class Journal {
public:
    Journal(std::string path, const OfflineRemoteState& state) : _path(std::move(path)) {
        const JsonObject both{{"state", *state.EncodedGameState}, {"documents", *state.SharedDocuments}};
        Engine::WriteFileWhole(_path, JsonValue(both).ToJson());
    }
    ~Journal() {
        std::error_code error;
        fs::remove(_path, error);
    }
    Journal(const Journal&) = delete;

private:
    const std::string _path;
};

} // namespace

void OfflineRemoteState::Save(const std::string& folder) const {
    if (!EncodedGameState || !SharedDocuments) return WriteFiles(folder, *this);
    const Journal journal(In(folder, cJournalFileName), *this);
    WriteFiles(folder, *this);
}

OfflineRemoteState OfflineRemoteState::Load(const std::string& folder) {
    const std::string journal = In(folder, cJournalFileName);
    if (const std::optional<JsonObject> both = ReadObject(journal)) {
        WriteFiles(folder, {(*both)["state"].As<std::string>(), (*both)["documents"].As<JsonObject>()});
        fs::remove(journal);
    }
    return {SafeRead(In(folder, cGameStateFileName)), ReadObject(In(folder, cSharedDocFileName))};
}

bool OfflineRemoteState::Delete(const std::string& folder) {
    std::error_code error;
    fs::remove_all(folder, error);
    return !error;
}

} // namespace Brackwen::Client
