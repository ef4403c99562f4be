#pragma once
// Reads the source files of the content: JSON with comments. The top-level keys are categories, or single entries:
//
//     {"zidor_rooms": {"london": {…}, "paris": {"_import_": "zidor_rooms.london", "icon": "paris"}},
//      "player": {…}}
//
// The entries of a category may come from any number of files. An entry with an "_import_" inherits everything that it
// doesn't define itself. One with a "_template_" is only there to be imported.
//
// Problems with files and names are logged on "ProtoData", and the rest is read.
#include "content/compiler/ProtoRawData.h"
#include "content/compiler/ProtoTypeRegistry.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

// Reads every .json file in the folder and below, in the order of their paths. Throws ArgumentException if there is
// no such folder.
void ReadSources(const std::string& folder, const ProtoTypeRegistry& types, ProtoRawData& raw);
// Adds one document. Messages about it use the file's name. Errors in it, such as unknown names, are passed to
// `logError`, or logged on "ProtoData" if that is null.
void AddSource(std::string fileName, JsonObject entries, const ProtoTypeRegistry& types, ProtoRawData& raw,
               void (*logError)(std::string_view message) = nullptr);

// Merges into each entry the one that it imports. Returns the paths of entries whose import isn't in `raw`: even a
// patch must contain everything that it imports.
HashSet<std::string> ResolveImports(ProtoRawData& raw);

} // namespace Brackwen::Sim::Proto
