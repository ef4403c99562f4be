#pragma once
// "$(name)" in the texts of a document stands for an option or for the value at a dotted key path of the same document.
//
//     "url": "https://$(host)/$(api.version)"    // put into the text
//     "fallback": "$(servers.main)"              // alone: becomes the value itself, even an object or a number
//
// A reference to an unknown name stays as it is, and so does one that would close a cycle.
#include "core/config/ConfigOptions.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Core::Config {

// Fills in references to options, and leaves all others.
void FillInOptions(JsonValue& value, const ConfigOptions& options);

// Fills in references to options and to values in the document itself. Throws InvalidCastException if a reference
// within a longer string leads to a value that can't become a string: an object, a list or null.
JsonValue ResolveReferences(const JsonValue& document, const ConfigOptions& options);

// Removes the "$(inherited)" markers that are left because there was nothing to inherit.
void RemoveInheritedMarkers(JsonObject& document);

} // namespace Qz::Core::Config
