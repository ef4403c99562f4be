#include "game/zidor/RoundWorld.h"

#include "simulation/commands/FailureHandlers.h"

namespace Vintrel::Sim::ZidorSim {

Ref<ZidorSimDTO> RoundWorld::NewRound(int32_t cardCount, const std::string& room) {
    const auto dto = New<ZidorSimDTO>();
    dto->ExternalIDs.QzID = 42;
    dto->SimSeed = cSeed;
    dto->NumCardsToPlay = cardCount;
    dto->Proto = GameContent<ProtoZidorRoom>("zidor_rooms." + room);
    dto->BetLevel = dto->Proto->BetLevels[0];
    return dto;
}

ISimCommandHandler& RoundWorld::HandlerFor(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command) {
    if (!_commands) {
        _commands = New<CommandHandlerRegistry>();
        SimCommandHandlers::Populate(*_commands, *CompiledGameContent().root, {.Round = _player});
    }
    _player->SetSim(player);
    return *_commands->TryGetHandlerAs<ISimCommandHandler>(*command);
}

void RoundWorld::Handle(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command) {
    HandlerFor(player, command).Handle(*command);
    _player->SetSim(nullptr);
}

void RoundWorld::Do(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command) {
    player->UpdateTo(player->CommandTime());
    command->CommandTime = player->Now();
    Handle(player, command);
}

bool RoundWorld::CanDo(const Ref<ZidorSim>& player, const Ref<ZidorSimCommand>& command) {
    player->UpdateTo(player->CommandTime());
    const bool can =
        HandlerFor(player, command).CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton());
    _player->SetSim(nullptr);
    return can;
}

void RoundWorld::DaubBall(const Ref<ZidorSim>& player, int32_t number) {
    for (const Ref<ZidorCardData>& card : player->GetZidorCards())
        if (const Ref<SpaceData> space = card->GetSpaceByNumber(number);
            space && player->IsDaubValid(card->CardIndex(), space->Index(), player->CommandTime()))
            Do(player, CommandFor<DaubSpaceCmd>(card->CardIndex(), space->Index()));
}

void RoundWorld::PlayToTheEnd(const Ref<ZidorSim>& player, const std::function<bool()>& seesBall) {
    ZidorRoomSim& room = *player->RoomSim();
    ballsCalled = 0;
    while (!room.IsRoundOver()) {
        AdvanceTime(cTenthOfASecond);
        const SimTime now = room.CommandTime();
        room.RunBots(now);
        const int32_t before = ballsCalled;
        ballsCalled = room.GetBallsCalled(SimTime::FromFrame(now.Ticks() - cTenthOfASecond.ticks));
        if (ballsCalled > before && seesBall()) DaubBall(player, room.Balls()[static_cast<size_t>(before)]);
        if (player->CanActivatePowerup()) Do(player, New<ActivatePowerupCmd>());
    }
}

} // namespace Vintrel::Sim::ZidorSim
