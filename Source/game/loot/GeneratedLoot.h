#pragma once
// A single reward that was rolled or created, such as a number of chips, a powerup, a title, or an hour of a boost.
// GeneratedLoot is a plain value that can be copied, stored, and sent as JSON. The player doesn't own the reward until
// it is granted (Reward.h).
//
//     GeneratedLoot loot{.Type = LootType::Resource, .Proto = chips, .Amount = FixedPointNumber(50)};
//     GeneratedLoot{.Type = LootType::GlobalPowerup, .Proto = autoDaub, .Time = TimeSpan::FromHours(1)};
//
//     if (loot.Type == LootType::Resource) Show(*loot.ProtoAs<ProtoResource>(), loot.WholeAmount());
//     const std::vector<GeneratedLoot> merged = AggregateLoot(loots);            // 40 + 60 chips become 100
//
// LootKinds.cpp describes each type of loot.
#include "content/ProtoRef.h"
#include "core/numbers/FixedPointNumber.h"
#include "game/loot/LootType.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"

#include <optional>

namespace Brackwen::Sim {

// Identifies a kind of reward. Rewards with the same key can be added up.
struct LootKey {
    LootType Type = LootType::None;
    ProtoRef<ProtoIdentifiable> Proto; // null for experience

    // Returns the key of a resource, or an empty optional for other content. The key's type is LootContainer for loot
    // containers, and Resource for all other resources.
    static std::optional<LootKey> Of(const Ref<ProtoIdentifiable>& proto);

    bool operator==(const LootKey&) const = default;
    int32_t GetHashCode() const { return Proto.GetHashCode() * 31 + static_cast<int32_t>(Type); }
    static void Describe(DescriptionOf<LootKey>& type);
};

struct GeneratedLoot {
    LootType Type = LootType::None;
    ProtoRef<ProtoIdentifiable> Proto; // the reward's content; null for experience
    FixedPointNumber Amount;           // 0 for loot that can't be counted
    TimeSpan Time;                     // the duration of global powerups
    bool Hide = false;                 // whether the reward is hidden from the player
    std::string CelebrationTemplate;   // the celebration that the client plays; AggregateLoot clears it

    bool HasAmount() const; // whether the loot is countable, and can be merged
    int32_t WholeAmount() const;
    LootKey Key() const; // for prize boxes, the key's type is LootContainer
    template<class T> Ref<T> ProtoAs() const { return Proto.Proto().template As<T>(); }

    // Adds the amount or time of `other`. Returns false without a change if the rewards differ or can't be added up.
    bool Aggregate(const GeneratedLoot& other);

    JsonObject ToJson() const;
    // Reads a mail attachment. Returns an empty optional for invalid JSON, and for powerups and prize boxes, because
    // mails can't contain them.
    static std::optional<GeneratedLoot> TryCreateFromJson(IProtoResolver& resolver, const JsonValue& json);

    std::string ToString() const; // for logs: "(Resource) resources.stamina x50"
    static void Describe(DescriptionOf<GeneratedLoot>& type);
};

// Merges countable loot into the first loot of the same type and content.
std::vector<GeneratedLoot> AggregateLoot(const std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Sim
