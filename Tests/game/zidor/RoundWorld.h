#pragma once
// Bingo rounds in the game's own rooms, for tests that control the time.
#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSimBuilder.h"
#include "simulation/commands/ICommandHandler.h"

#include <gmock/gmock.h>

namespace Vintrel::Sim::ZidorSim {

using MetaTest::CompiledGameContent;
using MetaTest::GameContent;

constexpr TimeSpan cTenthOfASecond = TimeSpan::FromMilliseconds(100);

class RoundWorld {
public:
    static constexpr int64_t cSeed = 199100000000000000;

    // Returns a new round for player 42, without powerups or live events.
    static Ref<ZidorSimDTO> NewRound(int32_t cardCount = 2, const std::string& room = "hall");

    SimTime At(TimeSpan time) const { return SimTime::FromFrame(time.ticks); }
    SimTime Now() const { return At(stopwatch->ElapsedSimTime()); }
    void AdvanceTime(TimeSpan time) { stopwatch->AddSimTime(time); }

    // Handles the command at the current time if its requirements are met.
    void Do(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);
    void Handle(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command); // keeps the command's own time
    bool CanDo(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command);
    // Daubs the number on each card where this is allowed.
    void DaubBall(const Ref<ZidorSim>& player, int32_t number);
    // Plays the rest of the round. The player daubs each ball a tenth of a second after its call, provided that
    // `seesBall` returns true, and activates powerups as soon as possible.
    void PlayToTheEnd(
        const Ref<ZidorSim>& player, const std::function<bool()>& seesBall = [] { return true; });

    int32_t ballsCalled = 0; // number of balls called so far in PlayToTheEnd()

    const Ref<AccumulatedElapsedTimeProvider> stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<ZidorSimBuilder> builder = New<ZidorSimBuilder>(CompiledGameContent().root, stopwatch);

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
