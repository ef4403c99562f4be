#pragma once
// The commands that begin and end a round of bingo in the meta game. The client sends them in this order:
//
//     StartZidorGameCmd       records the round's parameters (ZidorSimDTO.h), and requests a room
//     StartGameSessionCmd     pays for the round when there is a room
//     EndZidorGameCmd         ends the round when the player has collected its results
//
// StartGameSessionCmd costs the room's CostToPlay (meta_sim_commands in the content), so a round costs nothing if no
// room is found. AwardLoot.h pays the winnings, and charges players who have played without sending
// StartGameSessionCmd.
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommand.h"
#include "game/zidor/content/RoomContexts.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Vintrel::Sim {

// Published when the player wants to play with others.
struct RequestMatchmakingEvent {
    Qz::DeferredSim::ProtoRef<Brackwen::Sim::Proto::ProtoZidorRoom> RoomProto;
    // Returns the round's parameters for the room's host, as base64. `seed` must not be saved in the player's store,
    // because players could use it to see their balls and cards before they pay.
    std::function<std::string(int64_t seed)> GetSimDTO;
};

} // namespace Vintrel::Sim

namespace Brackwen::Sim::Meta {

// Published when a round begins. Quests count this event.
struct ParticipateZidorEvent {
    Ref<Adventures::AdventurePoint> AdventurePoint;
    Ref<Proto::ProtoZidorRoom> ZidorRoom;
    static void Describe(DescriptionOf<ParticipateZidorEvent>& type);
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

struct EndZidorGameEvent {};

// The context of the commands that start and end a round.
class ZidorGameContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<ZidorGameContext>& type);

    bool HasExistingGameRunning() const;
};

class StartZidorGameCmd final : public ContextualMetaCommand<ZidorGameContext> {
public:
    static void Describe(DescriptionOf<StartZidorGameCmd>& type);
    void ResolveSimInstances(Simulation& sim) override { AdventurePoint.RequireResolve(sim); }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    int32_t NumCards = 0;
    ProtoRef<Proto::ProtoZidorBetLevel> BetLevel;
    int32_t BonusPowerupIndex = 0;
    Array<ProtoRef<Proto::ProtoPowerup>> Powerups;
    ProtoRef<Proto::ProtoZidorRoom> Proto;
    SimInstanceRef<Adventures::AdventurePoint> AdventurePoint;
    bool Offline = false; // the player plays alone

private:
    std::string_view GetLockReason() const; // empty if everything is unlocked
    Ref<ZidorSimDTO> MakeRound(const Ref<MetaSimulation>& sim) const;
};

// The context of a StartGameSessionCmd, with the cards and the bet of the round that StartZidorGameCmd has recorded. If
// there is no such round, all values are null or 0.
class StartGameSessionContext final : public Object, public Proto::IZidorCostContext, public ICostAwareContext {
public:
    StartGameSessionContext(const Ref<MetaSimulation>& sim, const SimCommand& command);
    ~StartGameSessionContext() override;
    static void Describe(DescriptionOf<StartGameSessionContext>& type);

    Ref<MetaSimulation> Sim() const override { return _sim; }
    const Ref<ZidorSimDTO>& Round() const noexcept { return _round; }
    Ref<Proto::ProtoZidorRoom> Proto() const;
    int32_t CardAmount() const override;
    Ref<Proto::ProtoZidorBetLevel> BetLevel() const override;
    void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) override { SpentCosts = costs; }

    const Ref<ISimCommand> Command;
    std::vector<SpendableAndAmount> SpentCosts;

private:
    Ref<MetaSimulation> _sim;
    Ref<ZidorSimDTO> _round;
};

class StartGameSessionCmd final : public ContextualMetaCommand<StartGameSessionContext> {
public:
    explicit StartGameSessionCmd(std::string sessionID = {}) : SessionID(std::move(sessionID)) {}
    static void Describe(DescriptionOf<StartGameSessionCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;

    std::string SessionID; // the room's id, or any new id if the player plays alone
};

// Returns whether the player may use these powerups in a round. They must be the preselected powerups that every player
// gets, or an unused bundle that was rolled for the room.
bool HasPowerups(const Ref<MetaSimulation>& sim, const Ref<Adventures::AdventurePoint>& point,
                 const ProtoRef<Proto::ProtoZidorRoom>& room, int32_t numCards,
                 const Array<ProtoRef<Proto::ProtoPowerup>>& powerups);

// Charges for a round that was played but not paid for. Returns false if the player can't afford it.
bool PayForGameSession(const Ref<MetaSimulation>& sim, const ZidorGameSession& session);

class EndZidorGameCmd final : public ContextualMetaCommand<ZidorGameContext> {
public:
    static void Describe(DescriptionOf<EndZidorGameCmd>& type);
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
