#pragma once
// Reads the content's source files. They are JSON with comments. Each top-level key is a category or a single instance:
//
//     {"zidor_rooms": {"london": {…}, "paris": {"_import_": "zidor_rooms.london", "icon": "paris"}},
//      "player": {…}}
//
// The entries of a category may be spread over any number of files. An entry with an "_import_" inherits everything
// that it doesn't define itself. An entry with a "_template_" exists only to be imported.
//
// Problems with files and names are logged on "ProtoData". Everything else is still read.
#include "content/compiler/ProtoRawData.h"
#include "content/compiler/ProtoTypeRegistry.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

// Reads all .json files in the folder and its subfolders, sorted by path. Throws ArgumentException if the folder
// doesn't exist.
void ReadSources(const std::string& folder, const ProtoTypeRegistry& types, ProtoRawData& raw);
// Adds one document. Messages identify it by `fileName`. Errors such as unknown names are passed to `logError`, or
// logged on "ProtoData" if `logError` is null.
void AddSource(std::string fileName, JsonObject entries, const ProtoTypeRegistry& types, ProtoRawData& raw,
               void (*logError)(std::string_view message) = nullptr);

// Merges imported entries into the entries that import them. Returns the paths of entries whose import isn't in `raw`.
// Even a patch must contain everything that it imports.
HashSet<std::string> ResolveImports(ProtoRawData& raw);

} // namespace Brackwen::Sim::Proto
