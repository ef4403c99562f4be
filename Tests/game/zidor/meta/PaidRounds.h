#pragma once
// Rounds of bingo, from the bet to the winnings: on the player's phone, and on a server that loads the player again for
// each batch of commands.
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
    explicit PaidRounds(int64_t random = 7); // the state of the player's random numbers

    void Pass(TimeSpan time) { client.clock.Advance(time); }
    void Do(const Ref<ISimCommand>& command);
    // Returns where the server's state differs, or an empty string.
    std::string Send();

    void OpenAllRooms(int32_t level = 3); // for any number of cards; also copies the player's state to the server
    void SetChips(int32_t chips);
    void JoinClub(Guild::MemberRank rank);

    Ref<StartZidorGameCmd> NewStart(const std::string& room, int32_t cards) const;
    void Start(const Ref<StartZidorGameCmd>& start);
    // Plays the latest round against bots, which join one after the other, a second apart.
    void Play(
        int32_t bots, const std::function<bool()>& seesBall = [] { return true; },
        const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
    // Delivers the host's result messages to the server and the client, and lets the player claim the awards.
    void Award(const std::vector<std::string>& messages);
    std::string ResultOf(const Ref<ZidorSim>& player) const;
    int64_t Ticket() const; // the ticket of the latest round

    int32_t Has(int32_t resource) const { return sim->Resources()->At(resource)->Current(); }
    int32_t Chips() const { return Has(IDs::Resources::Chips); }

    MetaWorld client{GameContentFolder().root};
    const Ref<MetaSimulation> sim = client.NewPlayer(42);
    RoundWorld world;
    Ref<ZidorSim> round;
    std::string sessionID;

private:
    std::string _server;
    SimCommandBatch _batch;
    int32_t _sessions = 0;
};

} // namespace Brackwen::Sim::MetaTest
