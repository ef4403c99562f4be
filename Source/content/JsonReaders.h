#pragma once
// These are the types that the fields of content can have, and how their values are written in JSON. A type that isn't
// listed can't be read.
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
// A list of values is read whole or not at all. In a list of objects, those that can't be read are null. A dictionary
// leaves out the entries that can't be read.
//
// Types of higher layers say in their description how they are read:
//
//     type.Mark(ReadsFromJson{&ReadText});
#include "content/JsonNode.h"

namespace Qz::DeferredSim {

// Reads the node's value into the variable at that address. If it isn't a value of that type, the variable stays as it
// was, and the result is false.
using JsonReader = bool (*)(const JsonNode& json, const Storage& storage, void* at);

struct ReadsFromJson {
    JsonReader read;
};

} // namespace Qz::DeferredSim
