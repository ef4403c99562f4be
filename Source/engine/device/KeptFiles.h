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
// Whoever reads them finishes first what was interrupted.
void WriteFilesTogether(const std::string& folder, const JsonObject& textsByName); // UnwritableFileException
void FinishWriting(const std::string& folder);                                     // the same

// As WriteFileWhole, for what can be had again: nobody needs to stop for it. A failure is logged.
bool TryWriteFileWhole(const std::string& path, std::string_view content);

// A file that can't be read stays under another name, as it may be all that somebody has. The log says why.
void SetAside(const std::string& path, std::string_view why);
// Nothing if there is no such file, or none that can be read: that is set aside.
std::optional<JsonObject> ReadObject(const std::string& path);

} // namespace Qz::Engine
