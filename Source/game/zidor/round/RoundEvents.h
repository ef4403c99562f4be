#pragma once
// The events of a player's round. The player's simulation publishes them on SimEventDomains::ZidorSim(), along with the
// room's answers (RoomState.h).
#include "content/ProtoRef.h"
#include "game/loot/GeneratedLoot.h"
#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/round/AnimData.h"
#include "simulation/time/SimTime.h"

#include <optional>

namespace Brackwen::Sim::Proto {
class ProtoAdventurePoint;
class ProtoZidorBetLevel;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

// The casino and the room in which an event occurred. Quests may count only events from certain casinos or rooms.
struct IZidorRoomEvent {
    ProtoRef<ProtoAdventurePoint> AdventurePoint;
    ProtoRef<ProtoZidorRoom> ZidorRoom;

    static void Describe(DescriptionOf<IZidorRoomEvent>& type);
};

struct RoundStartTimeEvent {
    SimTime RoundStartTime;

    static void Describe(DescriptionOf<RoundStartTimeEvent>& type);
};

struct DaubedSpaceEvent : IZidorRoomEvent {
    int32_t CardIndex = 0;
    int32_t Number = 0; // the number of the space
    bool IsUserDaub = false;
    bool IsPowerball = false;
    ProtoRef<ProtoPowerup> Powerup, SubSymbolPowerup; // the powerups on the space
    PowerupDaubSource FromPowerup;                    // the powerup that made the daub
    bool AddedPowerupEnergy = false;
    bool HasBlackout = false; // the whole card is daubed
    std::vector<GeneratedLoot> DaubLoot;
    std::vector<GeneratedLoot> PowerupLoot; // only for the animation; the player's actual loot is rolled separately
    std::optional<AnimData> AnimationData;

    static void Describe(DescriptionOf<DaubedSpaceEvent>& type);
};

// Published after the player (not a powerup) has daubed a space, and completed bingos have been called.
struct TurnTakenEvent {
    int32_t CardIndex = 0, SpaceIndex = 0;
    ProtoRef<ProtoPowerup> Powerup; // the powerup on the space
};

// Published when the room has accepted the player's bingo.
struct LocalPlayerCalledZidorEvent : IZidorRoomEvent {
    ProtoRef<ProtoZidorPattern> Zidor; // null in single-item rooms
    int32_t TotalBingosOnCard = 0;
    int32_t CardIndex = 0;

    static void Describe(DescriptionOf<LocalPlayerCalledZidorEvent>& type);
};

struct LocalPlayerCalledJackpotEvent : IZidorRoomEvent {
    ProtoRef<ProtoZidorPattern> Pattern;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    int32_t CardIndex = 0;

    static void Describe(DescriptionOf<LocalPlayerCalledJackpotEvent>& type);
};

struct CardStateUpdateEvent : IZidorRoomEvent {
    int32_t CardIndex = 0;
    ZidorCardData::ECardState CardState = ZidorCardData::ECardState::Open;

    static void Describe(DescriptionOf<CardStateUpdateEvent>& type);
};

// Published when an item has been fully revealed and has awarded loot.
struct UpdateSingleItemLoot : IZidorRoomEvent {
    int32_t CardIndex = 0;
    int32_t SingleImageIndex = 0; // the item's number on the card, starting at 1

    static void Describe(DescriptionOf<UpdateSingleItemLoot>& type);
};

// Published by the client itself to start and stop highlighting a space.
struct PlayHighlightSpaceEvent : IZidorRoomEvent {
    int32_t CardIndex = 0;
    int32_t Number = 0;

    static void Describe(DescriptionOf<PlayHighlightSpaceEvent>& type);
};
struct StopHighlightSpaceEvent : IZidorRoomEvent {
    int32_t CardIndex = 0;
    int32_t Number = 0;

    static void Describe(DescriptionOf<StopHighlightSpaceEvent>& type);
};

// Powerups.

struct NextPowerupEvent {
    Ref<ProtoPowerup> NextPowerup;

    static void Describe(DescriptionOf<NextPowerupEvent>& type);
};

struct PowerupAddedToSpaceEvent {
    int32_t CardIndex = 0;
    int32_t Number = 0;
    ProtoRef<ProtoPowerup> PowerupAdded;
    bool IsPrePlaced = false;
    int32_t OrderIndex = 0; // powerups that are added together are shown in this order

    static void Describe(DescriptionOf<PowerupAddedToSpaceEvent>& type);
};

struct PowerupRemovedFromSpaceEvent {
    int32_t CardIndex = 0;
    int32_t Number = 0;
    ProtoRef<ProtoPowerup> PowerupRemoved;
    int32_t OrderIndex = 0;

    static void Describe(DescriptionOf<PowerupRemovedFromSpaceEvent>& type);
};

struct PowerupActivatedEvent : IZidorRoomEvent {
    Ref<ProtoPowerup> PowerupUsed, NextPowerup; // NextPowerup is null after the last powerup
    int32_t Index = 0;                          // the index of NextPowerup
    int32_t TotalPowerups = 0;

    static void Describe(DescriptionOf<PowerupActivatedEvent>& type);
};

} // namespace Vintrel::Sim::ZidorSim

namespace Brackwen::Sim::Proto {

// Published when the player has joined a round.
struct PlayedZidorGameEvent : Vintrel::Sim::ZidorSim::IZidorRoomEvent {
    bool IsMaxBet = false;
    int32_t ZidorCardCount = 0;
    int32_t BetAmount = 0;
    int32_t ChipsReward = 0;

    static void Describe(DescriptionOf<PlayedZidorGameEvent>& type);
};

} // namespace Brackwen::Sim::Proto
