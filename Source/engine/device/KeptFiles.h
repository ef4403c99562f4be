#pragma once
// Files that a program writes for itself, to read them at its next start or later.
//
//     WriteFilesTogether(_folder, {{"player.json", player}, {"club.json", club}});
//
//     FinishWriting(_folder);                                                      // and at the next start
//     const JsonObject club = ReadObject(_folder + "/club.json").value_or(JsonObject());
#include "engine/device/Files.h"
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Qz::Engine {

// Writes several files of one folder that belong together: after a crash or on a full disk, either all are old or all
// are new. Before you read them, call FinishWriting, which completes an interrupted write.
void WriteFilesTogether(const std::string& folder, const JsonObject& textsByName); // throws UnwritableFileException
void FinishWriting(const std::string& folder);                                     // throws UnwritableFileException

// Like WriteFileWhole, but for data that can be fetched again: a failure is only logged.
bool TryWriteFileWhole(const std::string& path, std::string_view content);

// Returns an empty optional if there is no such file. Throws an IOException if the file can't be read, so that no
// caller takes it for missing and overwrites the player's data.
std::optional<std::string> ReadIfThere(const std::string& path);

// Renames an unreadable file, so that no new file replaces it: it may be all that the player has. Logs the reason.
// Returns false if it can't be renamed.
bool SetAside(const std::string& path, std::string_view why);
// Returns an empty optional if there is no such file. If the file can't be read, sets it aside and returns an empty
// optional, too. Throws an UnwritableFileException if it can't be set aside: a new file mustn't replace it.
std::optional<JsonObject> ReadObject(const std::string& path);

} // namespace Qz::Engine
