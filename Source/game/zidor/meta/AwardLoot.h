#pragma once
// Pays what the player won in rounds of bingo. The room's host says it: it has sent an EndOfGameMessage to a box of the
// player on the server, so the server applies this command first.
//
//     RewardsReport report(sessionID, sim->EventDispatcher());              // for the client's awards screens
//     co_await dispatcher.CheckAndDispatchAsync(New<AwardLootCmd>());       // all rounds that wait there
//
// A round pays if its session is open (ZidorGameSession.h), and so only once. Who was never connected to the room, or
// whose room broke down, gets his bet back. Who has played and hasn't paid does so now; if he can't, the message waits
// until he can.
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
