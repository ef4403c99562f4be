#pragma once
// Defines how each type of loot is represented in loot tables and JSON, how it is claimed, and how it is previewed.
// This header is internal to its folder; other code uses Reward.h and LootPreview.h.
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

// The range of amounts that an entry of a loot table can yield, for previews.
struct LootRange {
    std::optional<int32_t> Min, Max; // empty if the entry doesn't specify it
    FixedPointNumber Multiplier;
};

struct LootKind {
    static const LootKind* Find(LootType type); // returns null for types that players can't receive
    static const LootKind* FindByJson(std::string_view jsonName);

    LootType Type;
    std::string_view JsonName;                           // the type's name in the JSON of generated loot
    bool IsReadFromJson = true;                          // whether mails can contain this type
    bool HasAmount = false;                              // whether the loot has an amount, which is picked at random
    const char* Key = nullptr;                           // the JSON key of the content in a loot table entry
    const Storage* Reference = nullptr;                  // the type of the reference to that content
    const char* RequiredAs = nullptr;                    // the content's name in errors; null if it is optional
    void (*Claim)(LootClaim&, GeneratedLoot&) = nullptr; // null if this type can't be claimed
    // Fills in the preview. Returns false if there is nothing to show. The second argument is the content of the loot,
    // or null if the type has none.
    bool (*Preview)(PotentialLoot&, const Ref<ProtoIdentifiable>&, const LootRange&) = nullptr;
};

} // namespace Brackwen::Sim
