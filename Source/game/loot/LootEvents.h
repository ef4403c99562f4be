#pragma once
// The events that Reward.h publishes when the player gets rewards. The player's simulation is the sender of
// ResourceGrantedEvent and PrizeBoxGrantedEvent.
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoPrizeBox;
class ProtoResource;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// All events of one grant belong to this group, so that the client can play one celebration for it.
struct CelebrationGroupEvent {};

struct LootGrantedEvent {
    std::vector<GeneratedLoot> Loot;        // merged, with the amounts that the player got
    std::vector<GeneratedLoot> ClaimedLoot; // only loot of which the player got something
    std::vector<GeneratedLoot> UnclaimedLoot;
    std::string TitleOverride;
    bool IgnoreCelebration = false;
    Dictionary<std::string, std::string> ExtraData;
};

// Published by features that show the rolled loot in their own way. Opens a group with the events that follow from the
// loot.
struct LootGeneratedEvent {
    std::vector<GeneratedLoot> Loots;

    static void Describe(DescriptionOf<LootGeneratedEvent>& type);
};

struct ResourceGrantedEvent {
    ProtoRef<Proto::ProtoResource> Proto;
    int32_t Amount = 0, UnclaimedAmount = 0; // what the player got, and what was above the limit
    int32_t Balance = 0;
    Dictionary<std::string, std::string> ExtraData;
    bool IsSendAnalytic = true;

    // The property "Proto" of this event in the content's expressions.
    Ref<Proto::ProtoResource> Resource() const;
    static void Describe(DescriptionOf<ResourceGrantedEvent>& type); // for quests and offers
};

// The part of a reward above the resource's soft limit was turned into other rewards. The Player object is the sender.
struct ExcessLootGrantedEvent {
    ProtoRef<Proto::ProtoResource> SourceProto;
    int32_t SourceAmount = 0;
    std::vector<GeneratedLoot> ExcessLoot;

    static void Describe(DescriptionOf<ExcessLootGrantedEvent>& type);
};

// The player got boxes, which are still closed.
struct PrizeBoxGrantedEvent {
    Ref<ProtoPrizeBox> Proto;
    int32_t Amount = 0;
};

} // namespace Brackwen::Sim::Meta
