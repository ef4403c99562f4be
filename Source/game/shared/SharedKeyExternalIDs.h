#pragma once
// The server's ids for the player and the player's club. The names of their documents contain these ids.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

struct SharedKeyExternalIDs {
    int64_t QzID = -1;         // the player's id
    std::string GuildID{"-1"}; // the id of the player's club

    // Parses JSON such as {"qzid": 5, "groups": {"guild": "12"}}. Missing ids keep their default values.
    static SharedKeyExternalIDs FromJson(const JsonValue& json);
    bool operator==(const SharedKeyExternalIDs&) const = default;
    static void Describe(DescriptionOf<SharedKeyExternalIDs>& type);
};

} // namespace Brackwen::Sim
