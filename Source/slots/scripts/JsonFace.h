#pragma once
// JSON documents as scripts see them: views that they can write through. Lists count from 0.
//
//     reply["Wins"][0]["Amount"].Value           -- the number, text or flag itself
//     reply["Lines"]:Value(0)                    -- the same for an element of a list
//     reply["Wins"][0]["Amount"] = 500
//     reply:GetValueAtPath("Wins[0].Amount")     -- 500, or nil
//     reply:ToTable().Wins[1].Amount             -- a copy of the script's own, whose lists count from 1
#include "slots/model/JsonPlace.h"

namespace ZodaDerira2 {

struct JsonPlaceFace {
    static void Describe(DescriptionOf<JsonPlaceFace>& type);
};

struct JsonPlain { // a number, string or bool
    static void Describe(DescriptionOf<JsonPlain>& type);
    JsonValue content;
};

} // namespace ZodaDerira2
