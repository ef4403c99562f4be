#pragma once
// Commands that report the player's choices before a round of bingo, and resources that the player lacks. Quests,
// offers and telemetry use these reports, and the choices are stored for the next round.
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommand.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Proto {
class ProtoScriptedZidorGame;
class ProtoStateDefinitions;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta::Commands {

// Published when the player can't afford something. Offers react to this event.
struct NotEnoughResourcesEvent {
    Ref<Proto::ProtoResource> Resource;
    int32_t AmountNeeded = 0, AmountOwned = 0;
    static void Describe(DescriptionOf<NotEnoughResourcesEvent>& type);
};
struct NotEnoughResourceForPreviousBetEvent {
    static void Describe(DescriptionOf<NotEnoughResourceForPreviousBetEvent>& type);
};
// Published when the player plays four cards without daub hints. The fields are always empty: no resource is missing.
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

// Begins a telemetry flow that ends when the awards are paid.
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

// Tops up the player's chips to the amount of the smallest bet.
class GiveOutOfChipsConsolationCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<GiveOutOfChipsConsolationCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Puts the player into a state that the content defines.
class DEBUG_MidGameStateCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_MidGameStateCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoStateDefinitions> StateDefinition;
};

} // namespace Brackwen::Sim::Meta::Commands
