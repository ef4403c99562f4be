#pragma once
// "$(name)" in the texts of a document stands for an option or for the value at a dotted key path of the same document.
//
//     "url": "https://$(host)/$(api.version)"    // put into the text
//     "fallback": "$(servers.main)"              // alone: takes the value as it is, an object or a number as well
//
// A name that leads nowhere stays as it is, and so does the reference that would close a circle.
#include "core/config/ConfigOptions.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Core::Config {

// Fills in references to options, and leaves all others.
void FillInOptions(JsonValue& value, const ConfigOptions& options);

// Fills in references to options and to values of the document itself. A reference within a longer text raises
// InvalidCastException if it leads to something without a text form: an object, a list or null.
JsonValue ResolveReferences(const JsonValue& document, const ConfigOptions& options);

// Removes the values that asked for an inherited value where there was none to inherit.
void RemoveInheritedMarkers(JsonObject& document);

} // namespace Qz::Core::Config
