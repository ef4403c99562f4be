#include "session/offline/OfflineRemoteState.h"

#include "engine/device/KeptFiles.h"
#include "session/SessionExceptions.h"

#include <filesystem>

namespace Brackwen::Client {

void OfflineRemoteState::Save(const std::string& folder) const {
    JsonObject texts;
    if (EncodedGameState) texts.Set(cGameStateFileName, *EncodedGameState);
    if (SharedDocuments) texts.Set(cSharedDocFileName, JsonValue(*SharedDocuments).ToJson(true));
    Engine::WriteFilesTogether(folder, texts);
}

OfflineRemoteState OfflineRemoteState::Load(const std::string& folder) {
    Engine::FinishWriting(folder);
    try {
        return {Engine::ReadIfThere(folder + "/" + std::string(cGameStateFileName)),
                Engine::ReadObject(folder + "/" + std::string(cSharedDocFileName))};
    } catch (const IOException& e) {
        throw UnreadablePlayerException(e.Message());
    }
}

bool OfflineRemoteState::Delete(const std::string& folder) {
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    return !error;
}

} // namespace Brackwen::Client
