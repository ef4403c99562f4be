#pragma once
// What there is to know of each type of loot, a row a type: how loot tables and JSON write it, how the player gets it,
// and how previews show it. For the code of loot; others use Reward.h and LootPreview.h.
#include "game/loot/GeneratedLoot.h"
#include "game/loot/LootPreview.h"
#include "game/loot/Reward.h"

namespace Brackwen::Sim {

// Where loot is being claimed.
struct LootClaim {
    MetaSimulation& Sim;
    const RewardOptions& Options;
    std::vector<GeneratedLoot> Claimed = {}, Unclaimed = {};
};

// What an entry of a loot table may give, before a preview shows it.
struct LootRange {
    std::optional<int32_t> Min, Max; // missing where the entry doesn't say
    FixedPointNumber Multiplier;
};

struct LootKind {
    static const LootKind* Find(LootType type); // null for what nobody can get
    static const LootKind* FindByJson(std::string_view jsonName);

    LootType Type;
    std::string_view JsonName;                           // in the JSON of generated loot
    bool IsReadFromJson = true;                          // mails may attach it
    bool HasAmount = false;                              // it can be counted, and its amount is drawn
    const char* Key = nullptr;                           // where a table's entry names the content that the player gets
    const Storage* Reference = nullptr;                  // to that content
    const char* RequiredAs = nullptr;                    // content that has to be there, by the name that errors use
    void (*Claim)(LootClaim&, GeneratedLoot&) = nullptr; // null if it can't be claimed by itself
    // Gives false if there is nothing to show. It gets the content, if there is any for this type.
    bool (*Preview)(PotentialLoot&, const Ref<ProtoIdentifiable>&, const LootRange&) = nullptr;
};

} // namespace Brackwen::Sim
