#pragma once
// Commands that tell the meta game what the player chooses before a round of bingo, and what the player lacks for it.
// They serve quests, offers and telemetry, and keep the player's choices for the next time.
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommand.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Proto {
class ProtoScriptedZidorGame;
class ProtoStateDefinitions;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta::Commands {

// The player can't pay for something. Offers look at this event.
struct NotEnoughResourcesEvent {
    Ref<Proto::ProtoResource> Resource;
    int32_t AmountNeeded = 0, AmountOwned = 0;
    static void Describe(DescriptionOf<NotEnoughResourcesEvent>& type);
};
struct NotEnoughResourceForPreviousBetEvent {
    static void Describe(DescriptionOf<NotEnoughResourceForPreviousBetEvent>& type);
};
// The player plays four cards without hints. The fields are empty, because it isn't about a resource.
struct FourCardsNoDaubHintEvent {
    Ref<Proto::ProtoResource> Resource;
    int32_t AmountNeeded = 0, AmountOwned = 0;
    static void Describe(DescriptionOf<FourCardsNoDaubHintEvent>& type);
};

class RoomSelectedCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<RoomSelectedCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoZidorRoom> Room;
};

class SetPreviousBetLevelCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SetPreviousBetLevelCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { AdventurePoint.Resolve(sim); } // the point may no longer exist
    void Apply(MetaSimulation& sim) const override;

    SimInstanceRef<Adventures::AdventurePoint> AdventurePoint;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
};

// Begins a telemetry flow that lasts until the awards.
class PlayerSelectedZidorCardsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<PlayerSelectedZidorCardsCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string CasinoName;
    int32_t NumCards = 0;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    bool IsMaxBet = false;
    int64_t Jackpot = 0;
};

class MarkScriptedGameInProgressCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<MarkScriptedGameInProgressCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoScriptedZidorGame> ProtoScriptedGame;
};

class NotEnoughResourcesCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<NotEnoughResourcesCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t ResourceID = 0;
    int32_t AmmountNeeded = 0;
};

class NotEnoughResourceForPreviousBetCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<NotEnoughResourceForPreviousBetCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class FourCardsNoDaubHintCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<FourCardsNoDaubHintCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Gives a player who has run out of chips what is missing for the smallest bet.
class GiveOutOfChipsConsolationCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<GiveOutOfChipsConsolationCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Takes the player to a state that the content describes.
class DEBUG_MidGameStateCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_MidGameStateCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoStateDefinitions> StateDefinition;
};

} // namespace Brackwen::Sim::Meta::Commands
