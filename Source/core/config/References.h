#pragma once
// References in the strings of a document: "$(name)" is replaced by the option called "name" or, if there is none, by
// the value at that dotted key path in the document.
//
//     "url": "https://$(host)/$(api.version)"    // inserted into the string
//     "fallback": "$(servers.main)"              // the whole string: replaced by the value itself, even an object
//
// References to unknown names and circular references are left as they are.
#include "core/config/ConfigOptions.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Core::Config {

// Replaces references to options, and leaves all others as they are.
void FillInOptions(JsonValue& value, const ConfigOptions& options);

// Replaces references to options and to the document's own values. Throws InvalidCastException if a reference within a
// longer string refers to an object, a list or null.
JsonValue ResolveReferences(const JsonValue& document, const ConfigOptions& options);

// Removes the "$(inherited)" markers that remain because there was no inherited value.
void RemoveInheritedMarkers(JsonObject& document);

} // namespace Qz::Core::Config
