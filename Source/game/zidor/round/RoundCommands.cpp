#include "game/zidor/round/RoundCommands.h"

#include "game/commands/CommandOn.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/PowerupManager.h"

namespace Brackwen::Sim {
template class CommandContext<ZidorSim>;
template class CommandOn<ZidorSim>;
} // namespace Brackwen::Sim

namespace Vintrel::Sim::ZidorSim {

void ZidorSimCommand::Describe(DescriptionOf<ZidorSimCommand>& type) {
    type.Implements<ISimCommand>().Mark(Serialization::SerializedType());
    type.Field("CommandTime", &ZidorSimCommand::CommandTime).Mark(Serialization::SerializedField());
}

QZ_COMMAND(JoinRoomCmd, "zidor_sim_commands.join_room", PlayerName)
void JoinRoomCmd::Apply(ZidorSim& sim) const { sim.JoinRoom(PlayerName); }

QZ_COMMAND(ExitGameCmd, "zidor_sim_commands.exit_game")
void ExitGameCmd::Apply(ZidorSim& sim) const { sim.ExitGame(); }

QZ_COMMAND(RequestRefreshCmd, "zidor_sim_commands.request_refresh")
void RequestRefreshCmd::Apply(ZidorSim& sim) const { sim.RequestRefresh(); }

QZ_COMMAND(DaubSpaceCmd, "zidor_sim_commands.daub_space", CardIndex, Index, Powerup)
void DaubSpaceCmd::Apply(ZidorSim& sim) const {
    sim.DaubSpace(CardIndex, Index, true);
    sim.CheckToZidorOnCard(CardIndex, true);
    sim.Publish(TurnTakenEvent{CardIndex, Index, Powerup});
}

QZ_COMMAND(CallZidorCmd, "zidor_sim_commands.call_zidor", CardIndex, ZidorPattern)
void CallZidorCmd::Apply(ZidorSim& sim) const { sim.CallZidor(CardIndex, ZidorPattern); }

QZ_COMMAND(ActivatePowerupCmd, "zidor_sim_commands.activate_powerup")
void ActivatePowerupCmd::Apply(ZidorSim& sim) const { sim.PowerupManager()->ActivatePowerup(); }

QZ_COMMAND(DEBUG_CheatDaubSpaceCmd, "zidor_sim_commands.DEBUG_cheat_daub_space", CardIndex, Index)
void DEBUG_CheatDaubSpaceCmd::Apply(ZidorSim& sim) const {
    sim.DaubSpace(CardIndex, Index, true);
    sim.CheckToZidorOnCard(CardIndex, true);
}

QZ_COMMAND(DEBUG_EndGameCmd, "zidor_sim_commands.DEBUG_end_game")
void DEBUG_EndGameCmd::Apply(ZidorSim& sim) const { sim.AttemptEarlyRoundEnd(); }

QZ_COMMAND(DEBUG_CheatActivatePowerupCmd, "zidor_sim_commands.DEBUG_cheat_activate_powerup", CardIndex, Index, Powerup)
void DEBUG_CheatActivatePowerupCmd::Apply(ZidorSim& sim) const {
    sim.PowerupManager()->CheatActivatePowerup(CardIndex, Index, Powerup.Proto());
}

} // namespace Vintrel::Sim::ZidorSim
