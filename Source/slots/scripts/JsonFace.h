#pragma once
// The view of a JSON document that scripts use. Assignments change the document itself. List indexes start at 0.
//
//     reply["Wins"][0]["Amount"].Value           -- the plain number, string or boolean
//     reply["Lines"]:Value(0)                    -- the same for an element of a list
//     reply["Wins"][0]["Amount"] = 500
//     reply:GetValueAtPath("Wins[0].Amount")     -- 500, or nil if the path doesn't exist
//     reply:ToTable().Wins[1].Amount             -- a copy as a Lua table, with lists that start at 1
#include "slots/model/JsonPlace.h"

namespace ZodaDerira2 {

struct JsonPlaceFace {
    static void Describe(DescriptionOf<JsonPlaceFace>& type);
};

struct JsonPlain { // a number, string, bool or null
    static void Describe(DescriptionOf<JsonPlain>& type);
    std::string ToString() const; // the plain value's text
    JsonValue content;
};

} // namespace ZodaDerira2
