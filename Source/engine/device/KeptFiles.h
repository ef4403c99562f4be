#pragma once
// Files that a program writes to read them again, at its next start or much later.
//
//     WriteFilesTogether(_folder, {{"player.json", player}, {"club.json", club}});
//
//     FinishWriting(_folder);                                                      // and at the next start
//     const JsonObject club = ReadObject(_folder + "/club.json").value_or(JsonObject());
#include "engine/device/Files.h"
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Qz::Engine {

// Files of one folder that belong together: after a crash or on a full disk, all of them are old, or all are new.
// Before you read them, call FinishWriting, which completes what was interrupted.
void WriteFilesTogether(const std::string& folder, const JsonObject& textsByName); // UnwritableFileException
void FinishWriting(const std::string& folder);                                     // the same

// Like WriteFileWhole, but for data that can be fetched again: a failure is only logged.
bool TryWriteFileWhole(const std::string& path, std::string_view content);

// Returns an empty optional if there is no such file. If the device can't tell, or can't read it, this throws an
// IOException: otherwise a new file might replace all that the player has.
std::optional<std::string> ReadIfThere(const std::string& path);

// Renames a file that can't be read, since it may be all that the player has, and logs the reason. Returns false if the
// file is still there.
bool SetAside(const std::string& path, std::string_view why);
// Returns an empty optional if there is no such file, or if it can't be read; in that case it is set aside. If that
// isn't possible either, this throws an UnwritableFileException: a new file mustn't replace it.
std::optional<JsonObject> ReadObject(const std::string& path);

} // namespace Qz::Engine
