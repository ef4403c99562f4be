#pragma once
// The files in which the offline server stores the player's state, and the documents that players would share online.
//
//     OfflineRemoteState state = OfflineRemoteState::Load(folder);
//     OfflineRemoteState{.EncodedGameState = next}.Save(folder);       // leaves the documents unchanged
//
// After a crash, the files contain either the old state or the new one, never a mixture.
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
    static bool Delete(const std::string& folder); // returns false if any file is left
};

} // namespace Brackwen::Client
