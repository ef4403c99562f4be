#pragma once
// The ids by which the server knows the player. The names of the player's documents, and of the club's, are built from
// them.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

struct SharedKeyExternalIDs {
    int64_t QzID = -1;         // the player
    std::string GuildID{"-1"}; // the player's club

    // {"qzid": 5, "groups": {"guild": "12"}}; missing ids keep the defaults above.
    static SharedKeyExternalIDs FromJson(const JsonValue& json);
    bool operator==(const SharedKeyExternalIDs&) const = default;
    static void Describe(DescriptionOf<SharedKeyExternalIDs>& type);
};

} // namespace Brackwen::Sim
