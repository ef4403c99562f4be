#pragma once
// Who the player is to the server: the names of the documents that belong to him, or to his club, are made of this.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

struct SharedKeyExternalIDs {
    int64_t QzID = -1;         // the player
    std::string GuildID{"-1"}; // his club

    // {"qzid": 5, "groups": {"guild": "12"}}; what is missing stays as it is above.
    static SharedKeyExternalIDs FromJson(const JsonValue& json);
    bool operator==(const SharedKeyExternalIDs&) const = default;
    static void Describe(DescriptionOf<SharedKeyExternalIDs>& type);
};

} // namespace Brackwen::Sim
