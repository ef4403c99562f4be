#pragma once
// Rounds of bingo in the game's own rooms. The test advances their time.
#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSimBuilder.h"
#include "simulation/commands/ICommandHandler.h"

#include <gmock/gmock.h>

namespace Vintrel::Sim::ZidorSim {

using MetaTest::GameContent;
using MetaTest::GameContentFolder;

constexpr TimeSpan cTenth = TimeSpan::FromMilliseconds(100);

class RoundWorld {
public:
    static constexpr int64_t cSeed = 199100000000000000;

    // Returns a round for the player 42, without powerups or live events.
    static Ref<ZidorSimDTO> NewRound(int32_t cardCount = 2, const std::string& room = "hall");

    SimTime At(TimeSpan time) const { return SimTime::FromFrame(time.ticks); }
    SimTime Now() const { return At(stopwatch->ElapsedSimTime()); }
    void Pass(TimeSpan time) { stopwatch->AddSimTime(time); }

    // Handles the command at the current time, if its requirements are met.
    void Do(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);
    void Handle(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command); // keeps the command's own time
    bool CanDo(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);
    // Daubs the ball on each card that has it, if the player may.
    void DaubBall(const Ref<ZidorSim>& player, int32_t number);
    // Plays the round: a tenth of a second after each call, the player daubs the ball, if it was seen, and activates
    // powerups as soon as possible.
    void PlayToTheEnd(
        const Ref<ZidorSim>& player, const std::function<bool()>& seesBall = [] { return true; });

    int32_t ballsCalled = 0; // how many balls were called so far, during PlayToTheEnd()

    const Ref<AccumulatedElapsedTimeProvider> stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<ZidorSimBuilder> builder = New<ZidorSimBuilder>(GameContentFolder().root, stopwatch);

private:
    ISimCommandHandler& HandlerFor(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);

    Ref<SimpleSimulationProvider<ZidorSim>> _player = New<SimpleSimulationProvider<ZidorSim>>();
    Ref<CommandHandlerRegistry> _commands;
};

template<class T> Ref<T> CommandFor(int32_t card, int32_t space) {
    const auto command = New<T>();
    command->CardIndex = card;
    command->Index = space;
    return command;
}

} // namespace Vintrel::Sim::ZidorSim
