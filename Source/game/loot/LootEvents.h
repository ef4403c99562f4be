#pragma once
// Events that are published when the player receives rewards (Reward.h). The player's simulation is the sender of
// ResourceGrantedEvent and PrizeBoxGrantedEvent.
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoPrizeBox;
class ProtoResource;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Groups all events of a grant, so that the client can play a single celebration for them.
struct CelebrationGroupEvent {};

struct LootGrantedEvent {
    std::vector<GeneratedLoot> Loot;        // merged, with the amounts that the player received
    std::vector<GeneratedLoot> ClaimedLoot; // only loot that the player received at least in part
    std::vector<GeneratedLoot> UnclaimedLoot;
    std::string TitleOverride;
    bool IgnoreCelebration = false;
    Dictionary<std::string, std::string> ExtraData;
};

// Published by features that present the rolled loot themselves. Starts a group with the events that the loot causes.
struct LootGeneratedEvent {
    std::vector<GeneratedLoot> Loots;

    static void Describe(DescriptionOf<LootGeneratedEvent>& type);
};

struct ResourceGrantedEvent {
    ProtoRef<Proto::ProtoResource> Proto;
    int32_t Amount = 0, UnclaimedAmount = 0; // the amount granted, and the amount above the limit
    int32_t Balance = 0;
    Dictionary<std::string, std::string> ExtraData;
    bool IsSendAnalytic = true;

    // Implements the event's "Proto" property for expressions in the content.
    Ref<Proto::ProtoResource> Resource() const;
    static void Describe(DescriptionOf<ResourceGrantedEvent>& type); // used by quests and offers
};

// Published when the part of a reward above the resource's soft limit has been replaced with other rewards. The Player
// object is the sender.
struct ExcessLootGrantedEvent {
    ProtoRef<Proto::ProtoResource> SourceProto;
    int32_t SourceAmount = 0;
    std::vector<GeneratedLoot> ExcessLoot;

    static void Describe(DescriptionOf<ExcessLootGrantedEvent>& type);
};

// Published when the player has received prize boxes. The boxes are still closed.
struct PrizeBoxGrantedEvent {
    Ref<ProtoPrizeBox> Proto;
    int32_t Amount = 0;
};

} // namespace Brackwen::Sim::Meta
