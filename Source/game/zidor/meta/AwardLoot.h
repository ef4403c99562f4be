#pragma once
// Pays the player's winnings from rounds of bingo. The room's host sends the results as EndOfGameMessages to the
// player's message box on the server, so the server applies this command before the client does.
//
//     RewardsReport report(sessionID, sim->EventDispatcher());              // for the client's awards screens
//     co_await dispatcher.CheckAndDispatchAsync(New<AwardLootCmd>());       // pays for all results in the message box
//
// The command settles each round only once (ZidorGameSession.h), in these steps:
// 1. Charge players who have played without paying. If they can't afford the price, the message stays in the box.
// 2. Refund the bet if the player never connected to the room, or if the room failed.
// 3. Pay the awards if the player has played the round and paid for it.
#include "game/commands/SimCommand.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Meta::Commands {

class AwardLootContext final : public MetaCommandContext {
public:
    AwardLootContext(const Ref<MetaSimulation>& sim, const SimCommand& command, const SharedViews& fetched);
    static void Describe(DescriptionOf<AwardLootContext>& type);

    std::vector<Ref<EndOfGameMessage>> EndOfGameMessages; // unreadable messages are marked as Discarded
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
