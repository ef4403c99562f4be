#pragma once
// Pays what the player won in rounds of bingo. The results come from the room's host, which has sent an
// EndOfGameMessage to the player's box on the server, so the server applies this command first.
//
//     RewardsReport report(sessionID, sim->EventDispatcher());              // for the client's awards screens
//     co_await dispatcher.CheckAndDispatchAsync(New<AwardLootCmd>());       // all rounds that wait there
//
// Settles each round only once (ZidorGameSession.h), in these steps:
// 1. Charge a player who has played but hasn't paid. If they can't afford it, the message waits until they can.
// 2. Refund the bet if the player was never connected to the room, or if the room broke down.
// 3. Pay the awards if the round was played and is paid for.
#include "game/commands/SimCommand.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Meta::Commands {

class AwardLootContext final : public MetaCommandContext {
public:
    AwardLootContext(const Ref<MetaSimulation>& sim, const SimCommand& command, const SharedViews& fetched);
    static void Describe(DescriptionOf<AwardLootContext>& type);

    std::vector<Ref<EndOfGameMessage>> EndOfGameMessages; // those that can't be read are marked as Discarded
};

class AwardLootCmd final : public ContextualMetaCommand<AwardLootContext> {
public:
    static void Describe(DescriptionOf<AwardLootCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void PreExecute(Context& context) const override;
    void Apply(Context& context) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
