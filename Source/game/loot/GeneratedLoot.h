#pragma once
// One reward that was rolled or created: a number of chips, a powerup, a title, an hour of a boost. A plain value,
// which is copied, stored with players, mails and events, and sent as JSON. The player only has it once Reward.h has
// granted it.
//
//     GeneratedLoot loot{.Type = LootType::Resource, .Proto = chips, .Amount = FixedPointNumber(50)};
//     GeneratedLoot{.Type = LootType::GlobalPowerup, .Proto = autoDaub, .Time = TimeSpan::FromHours(1)};
//
//     if (loot.Type == LootType::Resource) Show(*loot.ProtoAs<ProtoResource>(), loot.WholeAmount());
//     const std::vector<GeneratedLoot> merged = AggregateLoot(loots);            // 40 and 60 chips are 100
//
// LootKinds.cpp describes each type of loot.
#include "content/ProtoRef.h"
#include "core/numbers/FixedPointNumber.h"
#include "game/loot/LootType.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"

#include <optional>

namespace Brackwen::Sim {

// Rewards with the same key are the same thing, and add up.
struct LootKey {
    LootType Type = LootType::None;
    ProtoRef<ProtoIdentifiable> Proto; // null for experience

    // The key of a resource: its type is LootContainer for containers, and Resource for all others. Empty for other
    // content.
    static std::optional<LootKey> Of(const Ref<ProtoIdentifiable>& proto);

    bool operator==(const LootKey&) const = default;
    int32_t GetHashCode() const { return Proto.GetHashCode() * 31 + static_cast<int32_t>(Type); }
    static void Describe(DescriptionOf<LootKey>& type);
};

struct GeneratedLoot {
    LootType Type = LootType::None;
    ProtoRef<ProtoIdentifiable> Proto; // what the player gets; null for experience
    FixedPointNumber Amount;           // 0 for loot that can't be counted
    TimeSpan Time;                     // for global powerups
    bool Hide = false;                 // the player gets it without being shown it
    std::string CelebrationTemplate;   // the celebration that the client plays; AggregateLoot clears it

    bool HasAmount() const; // whether it can be counted, and merged
    int32_t WholeAmount() const;
    LootKey Key() const; // for prize boxes, its type is LootContainer
    template<class T> Ref<T> ProtoAs() const { return Proto.Proto().template As<T>(); }

    // Adds the other's amount or time. If they are different things, or can't be added up, returns false without a
    // change.
    bool Aggregate(const GeneratedLoot& other);

    JsonObject ToJson() const;
    // For mail attachments. Returns empty for invalid JSON, and for powerups and prize boxes, which can't be sent.
    static std::optional<GeneratedLoot> TryCreateFromJson(IProtoResolver& resolver, const JsonValue& json);

    std::string ToString() const; // for logs: "(Resource) resources.stamina x50"
    static void Describe(DescriptionOf<GeneratedLoot>& type);
};

// Merges countable loot into the first loot with the same key.
std::vector<GeneratedLoot> AggregateLoot(const std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Sim
