#pragma once
// What is published when the player gets rewards: by Reward.h, with his simulation as the sender of what is about
// single things.
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoPrizeBox;
class ProtoResource;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// All that comes of one grant belongs to this group, so that the client can play one celebration for it.
struct CelebrationGroupEvent {};

struct LootGrantedEvent {
    std::vector<GeneratedLoot> Loot;        // merged, with the amounts that the player got
    std::vector<GeneratedLoot> ClaimedLoot; // without what he got nothing of
    std::vector<GeneratedLoot> UnclaimedLoot;
    std::string TitleOverride;
    bool IgnoreCelebration = false;
    Dictionary<std::string, std::string> ExtraData;
};

// A group around a grant, by features that show in their own way what was rolled.
struct LootGeneratedEvent {
    std::vector<GeneratedLoot> Loots;

    static void Describe(DescriptionOf<LootGeneratedEvent>& type);
};

struct ResourceGrantedEvent {
    ProtoRef<Proto::ProtoResource> Proto;
    int32_t Amount = 0, UnclaimedAmount = 0; // what he got, and what was above his limit
    int32_t Balance = 0;
    Dictionary<std::string, std::string> ExtraData;
    bool IsSendAnalytic = true;

    // Content knows it as the event's Proto.
    Ref<Proto::ProtoResource> Resource() const;
    static void Describe(DescriptionOf<ResourceGrantedEvent>& type); // quests and offers look at it
};

// What was above the limit became other rewards. The player is the sender.
struct ExcessLootGrantedEvent {
    ProtoRef<Proto::ProtoResource> SourceProto;
    int32_t SourceAmount = 0;
    std::vector<GeneratedLoot> ExcessLoot;

    static void Describe(DescriptionOf<ExcessLootGrantedEvent>& type);
};

// It is still closed.
struct PrizeBoxGrantedEvent {
    Ref<ProtoPrizeBox> Proto;
    int32_t Amount = 0;
};

} // namespace Brackwen::Sim::Meta
