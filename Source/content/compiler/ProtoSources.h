#pragma once
// Reads the source files of the content: JSON, with comments. What a file defines is at its top level:
//
//     {"zidor_rooms": {"london": {…}, "paris": {"_import_": "zidor_rooms.london", "icon": "paris"}},
//      "player": {…}}
//
// The entries of a category may come from any number of files. An entry with an "_import_" takes over everything from
// the other entry that it doesn't have itself; one with a "_template_" is only there to be imported.
//
// Problems with files and names are logged on "ProtoData", and the rest is read.
#include "content/compiler/ProtoRawData.h"
#include "content/compiler/ProtoTypeRegistry.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

// Reads every .json file in the folder and below, in the order of their paths. ArgumentException if there is no such
// folder.
void ReadSources(const std::string& folder, const ProtoTypeRegistry& types, ProtoRawData& raw);
// Adds one document. Messages about it use the file's name. Names that the types don't know go to `logError`, if the
// caller has a log of its own.
void AddSource(std::string fileName, JsonObject entries, const ProtoTypeRegistry& types, ProtoRawData& raw,
               void (*logError)(std::string_view message) = nullptr);

// Merges into each entry the one that it imports. Returns the paths of entries whose import is missing: a patch must
// contain what its entries import.
HashSet<std::string> ResolveImports(ProtoRawData& raw);

} // namespace Brackwen::Sim::Proto
