#pragma once
// Describes each type of loot in a row of a table: how loot tables and JSON write it, how the player gets it, and how
// previews show it. Only the code in this folder uses it; other code uses Reward.h and LootPreview.h.
#include "game/loot/GeneratedLoot.h"
#include "game/loot/LootPreview.h"
#include "game/loot/Reward.h"

namespace Brackwen::Sim {

// A claim in progress.
struct LootClaim {
    MetaSimulation& Sim;
    const RewardOptions& Options;
    std::vector<GeneratedLoot> Claimed = {}, Unclaimed = {};
};

// The amounts that an entry of a loot table may give, from which a preview is made.
struct LootRange {
    std::optional<int32_t> Min, Max; // empty if the entry doesn't say
    FixedPointNumber Multiplier;
};

struct LootKind {
    static const LootKind* Find(LootType type); // null for types that players can't get
    static const LootKind* FindByJson(std::string_view jsonName);

    LootType Type;
    std::string_view JsonName;                           // in the JSON of generated loot
    bool IsReadFromJson = true;                          // mails may attach it
    bool HasAmount = false;                              // the loot can be counted, and its amount is drawn
    const char* Key = nullptr;                           // the key with which a table's entry names the content
    const Storage* Reference = nullptr;                  // how the entry refers to that content
    const char* RequiredAs = nullptr;                    // the name that errors use for the content, if it is required
    void (*Claim)(LootClaim&, GeneratedLoot&) = nullptr; // null if this type can't be claimed
    // Returns false if there is nothing to show. Its second argument is the content, or null if the type has none.
    bool (*Preview)(PotentialLoot&, const Ref<ProtoIdentifiable>&, const LootRange&) = nullptr;
};

} // namespace Brackwen::Sim
