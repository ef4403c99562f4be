#pragma once
// Rounds of bingo in the game's own rooms, on a stopwatch that the test moves on.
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

    // Of the player 42 in the hall, without anything that he brings.
    static Ref<ZidorSimDTO> NewRound(int32_t cardCount = 2, const std::string& room = "hall");

    SimTime At(TimeSpan time) const { return SimTime::FromFrame(time.ticks); }
    SimTime Now() const { return At(stopwatch->ElapsedSimTime()); }
    void Pass(TimeSpan time) { stopwatch->AddSimTime(time); }

    // The command as the player sends it. Its requirements are checked.
    void Do(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);
    void Handle(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command); // as it came from him
    bool CanDo(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);
    // Daubs the ball on each card that has it, if the player may.
    void DaubBall(const Ref<ZidorSim>& player, int32_t number);
    // A tenth of a second after each call he daubs the ball, if he sees it, and activates his powerups when he can.
    void PlayToTheEnd(
        const Ref<ZidorSim>& player, const std::function<bool()>& seesBall = [] { return true; });

    int32_t ballsCalled = 0; // that he has heard of, while he plays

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
