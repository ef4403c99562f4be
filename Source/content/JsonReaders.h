#pragma once
// The types that content fields can have, and how their values are written in JSON. Other types can't be read.
//
//     numbers, booleans, strings, durations, dates        see JsonHelpers.h
//     an enumeration                                      "Daily"
//     Ref<LocalizedString>                                "Play now"
//     QzColor                                             "red", "#ff8000", "RGBA(1, 0.5, 0)" or by "R", "G", "B"
//     Vector2, Vector3                                    "(1, 2)", [1, 2] or {"X": 1, "Y": 2}
//     ProtoRef<T>                                         "zidor_rooms.london", or the object itself
//     Ref<CompiledExpression<C, R>>                       "1 + level", or a number, boolean or null
//     a component or content object, by Ref               an object, or an array for lists of costs (null if empty)
//     lists, arrays and sets of any of these              an array
//     dictionaries by string, number or ProtoRef          an object
//
// A list of values is read entirely or not at all. In a list of objects, each object that can't be read becomes null. A
// dictionary skips entries that can't be read.
//
// Types in higher layers specify their reader in their description:
//
//     type.Mark(ReadsFromJson{&ReadText});
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

// Reads the node's value into the variable at address `at`. If the value doesn't match the variable's type, returns
// false and leaves the variable unchanged.
using JsonReader = bool (*)(const JsonNode& json, const Storage& storage, void* at);

struct ReadsFromJson {
    JsonReader read;
};

// Records why a reader can't read the node's value. Always returns false.
bool Refuse(const JsonNode& json, const std::string& reason);

} // namespace Qz::DeferredSim
