#pragma once
// The files in which the offline server keeps the player, and the documents that the player would share with others.
//
//     OfflineRemoteState state = OfflineRemoteState::Load(folder);
//     OfflineRemoteState{.EncodedGameState = next}.Save(folder);       // the documents stay as they are
//
// A crash leaves the old state or the new one, and never the player of one with the documents of the other.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Brackwen::Client {

struct OfflineRemoteState {
    static constexpr std::string_view cPersistedDirectoryName = "offline_files";
    static constexpr std::string_view cGameStateFileName = "offline_game_state.txt";
    static constexpr std::string_view cSharedDocFileName = "shared_values.json";

    std::optional<std::string> EncodedGameState;
    std::optional<JsonObject> SharedDocuments;

    static OfflineRemoteState Load(const std::string& folder);
    void Save(const std::string& folder) const;    // throws IOException
    static bool Delete(const std::string& folder); // false if anything is left
};

} // namespace Brackwen::Client
