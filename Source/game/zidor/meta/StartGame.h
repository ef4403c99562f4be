#pragma once
// How a round of bingo begins and ends for the meta game. The phone sends, one after the other:
//
//     StartZidorGameCmd       everything about the round is recorded (ZidorSimDTO.h), and a room is requested
//     StartGameSessionCmd     there is a room: the round is paid for
//     EndZidorGameCmd         the round is over, and the player has taken its results
//
// The content sets the price for the second command: the room's CostToPlay. So a round for which no room is found costs
// nothing. AwardLoot.h pays what was won, and charges players who have played without the second command.
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommand.h"
#include "game/zidor/content/RoomContexts.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Proto {
class ProtoPowerup;
}

namespace Vintrel::Sim {

// The player wants to play with others.
struct RequestMatchmakingEvent {
    Qz::DeferredSim::ProtoRef<Brackwen::Sim::Proto::ProtoZidorRoom> RoomProto;
    // For the room's host: everything about the round, as base64. `seed` must not be in the player's store, or players
    // could look at their balls and cards before they pay for them.
    std::function<std::string(int64_t seed)> GetSimDTO;
};

} // namespace Vintrel::Sim

namespace Brackwen::Sim::Meta {

// A round has begun. For quests.
struct ParticipateZidorEvent {
    Ref<Adventures::AdventurePoint> AdventurePoint;
    Ref<Proto::ProtoZidorRoom> ZidorRoom;
    static void Describe(DescriptionOf<ParticipateZidorEvent>& type);
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

struct EndZidorGameEvent {};

// For the start and the end of a round.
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
    std::string_view WhyLocked() const; // empty if everything is unlocked
    Ref<ZidorSimDTO> MakeRound(const Ref<MetaSimulation>& sim) const;
};

// The context of a StartGameSessionCmd, with the cards and the bet of the round that StartZidorGameCmd has recorded. If
// there is no such round, everything here is empty.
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

    std::string SessionID; // the room's, or any new one for a player who plays alone
};

// Whether the player can bring these powerups: those that everybody gets, or those that were rolled for the room and
// haven't been used.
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
