#pragma once
// Reads and writes the files in which a program stores its own data.
//
//     WriteFilesTogether(_folder, {{"player.json", player}, {"club.json", club}});
//
//     FinishWriting(_folder);                                                      // before reading, at the next start
//     const JsonObject club = ReadObject(_folder + "/club.json").value_or(JsonObject());
#include "engine/device/Files.h"
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Qz::Engine {

// Writes several files of a folder as a transaction: even after a crash or on a full disk, either all files are old or
// all are new. Call FinishWriting before reading them, to complete an interrupted write.
void WriteFilesTogether(const std::string& folder, const JsonObject& textsByName); // throws UnwritableFileException
void FinishWriting(const std::string& folder);                                     // throws UnwritableFileException

// Like WriteFileWhole, but only logs a failure. For data that can be fetched again.
bool TryWriteFileWhole(const std::string& path, std::string_view content);

// Returns an empty optional if the file doesn't exist. Throws an IOException if it exists but can't be read, so that no
// caller mistakes it for missing and overwrites the player's data.
std::optional<std::string> ReadIfThere(const std::string& path);

// Renames an unreadable file, so that it isn't overwritten: it may contain the player's only data. Logs the reason.
// Returns false if the file can't be renamed.
bool RenameUnreadableFile(const std::string& path, std::string_view why);
// Returns an empty optional if the file doesn't exist, or if it was unreadable and has been renamed. Throws an
// UnwritableFileException if it can't be renamed, so that it isn't overwritten.
std::optional<JsonObject> ReadObject(const std::string& path);

} // namespace Qz::Engine
