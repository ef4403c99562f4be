#pragma once
// PaidRounds plays rounds of bingo, from the bet to the winnings. Commands run on the client, and then on a server that
// loads the player's state again for each batch.
#include "core/random/LCGRandom.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/zidor/RoundWorld.h"
#include "game/zidor/meta/AwardLoot.h"
#include "game/zidor/meta/StartGame.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Sim::MetaTest {

using Vintrel::Sim::ZidorSim::RoundWorld;

class PaidRounds {
public:
    explicit PaidRounds(int64_t random = 7); // state of the player's random number generator

    void AdvanceClock(TimeSpan time) { client.clock.Advance(time); }
    void Do(const Ref<ISimCommand>& command);
    // Sends all new commands to the server. Returns how the server's state then differs from the client's, or an empty
    // string if they are equal.
    std::string SendAndCompare();

    // Sets the player's level, unlocks all rooms with any number of cards, and copies the player's state to the server.
    void OpenAllRooms(int32_t level = 3);
    void SetChips(int32_t chips);
    void JoinClub(Guild::MemberRank rank);

    Ref<StartZidorGameCmd> NewStart(const std::string& room, int32_t cards) const;
    void StartAndPay(const Ref<StartZidorGameCmd>& start);
    // Plays the latest round against bots that join at intervals of one second.
    void Play(
        int32_t bots, const std::function<bool()>& seesBall = [] { return true; },
        const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
    // Delivers the host's result messages to the server and the client, and then claims the awards.
    void Award(const std::vector<std::string>& messages);
    std::string ResultOf(const Ref<ZidorSim>& player) const;
    int64_t Ticket() const; // the ticket of the latest round

    int32_t AmountOf(int32_t resource) const { return sim->Resources()->At(resource)->Current(); }
    int32_t Chips() const { return AmountOf(IDs::Resources::Chips); }

    MetaWorld client{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = client.NewPlayer(42);
    RoundWorld world;
    Ref<ZidorSim> round;
    std::string sessionID;

private:
    std::string _serverState;
    SimCommandBatch _batch;
    int32_t _sessions = 0;
};

} // namespace Brackwen::Sim::MetaTest
