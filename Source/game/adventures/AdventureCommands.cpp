#include "game/adventures/AdventureCommands.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(ClaimAdventureCmd, "meta_sim_commands.claim_adventure", AdventureRef)
void ClaimAdventureCmd::Apply(MetaSimulation&) const {
    QzLogger::LogWarning("Adventures", "Granting rewards from adventure completion directly in Sim Command - this "
                                       "should be done by the AdventureManager!");
    AdventureRef.Instance()->ClaimRewards();
}

QZ_COMMAND(SeenAdventureUnlockCmd, "meta_sim_commands.seen_adventure_unlock", AdventureRef)
void SeenAdventureUnlockCmd::Apply(MetaSimulation&) const { AdventureRef.Instance()->HasPlayerSeenUnlock = true; }

QZ_COMMAND(SeenAdventureCompletedCmd, "meta_sim_commands.seen_adventure_completed", AdventureRef)
void SeenAdventureCompletedCmd::Apply(MetaSimulation&) const { AdventureRef.Instance()->HasPlayerSeenComplete = true; }

QZ_COMMAND(SeenAdventurePointActivateCmd, "meta_sim_commands.seen_adventure_point_activate", AdventurePointRef,
           AlsoSeenUnlocked)
void SeenAdventurePointActivateCmd::Apply(MetaSimulation&) const {
    AdventurePointRef.Instance()->HasPlayerSeenActivate = true;
    AdventurePointRef.Instance()->HasPlayerSeenUnlock |= AlsoSeenUnlocked;
}

QZ_COMMAND(SeenAdventurePointUnlockCmd, "meta_sim_commands.seen_adventure_point_unlock", AdventurePointRef)
void SeenAdventurePointUnlockCmd::Apply(MetaSimulation&) const {
    AdventurePointRef.Instance()->HasPlayerSeenUnlock = true;
}

QZ_COMMAND(SeenAdventurePointCompletedCmd, "meta_sim_commands.seen_adventure_point_completed", AdventurePointRef)
void SeenAdventurePointCompletedCmd::Apply(MetaSimulation&) const {
    AdventurePointRef.Instance()->HasPlayerSeenComplete = true;
}

QZ_COMMAND(DEBUG_ScheduleAdventureCmd, "meta_sim_commands.DEBUG_schedule_adventure", ProtoAdventureRef, Persistent,
           StartTime, ExpireTime)
void DEBUG_ScheduleAdventureCmd::Apply(MetaSimulation& sim) const {
    AdventureManager& manager = *sim.AdventureManager();
    if (Persistent)
        manager.AddPersistentAdventure(ProtoAdventureRef.Proto());
    else
        manager.AddScheduledAdventure(ProtoAdventureRef.Proto(), StartTime, ExpireTime);
}

QZ_COMMAND(DEBUG_UnlockAdventureCmd, "meta_sim_commands.DEBUG_unlock_adventure", AdventureRef, MarkUnlockSeen)
void DEBUG_UnlockAdventureCmd::Apply(MetaSimulation&) const {
    AdventureRef.Instance()->HasPlayerSeenUnlock |= MarkUnlockSeen;
    AdventureRef.Instance()->Unlock();
}

QZ_COMMAND(DEBUG_UnlockAdventurePointCmd, "meta_sim_commands.DEBUG_unlock_adventure_point", AdventurePointRef,
           MarkUnlockSeen)
void DEBUG_UnlockAdventurePointCmd::Apply(MetaSimulation&) const {
    AdventurePointRef.Instance()->HasPlayerSeenUnlock |= MarkUnlockSeen;
    AdventurePointRef.Instance()->Unlock();
}

QZ_COMMAND(DEBUG_CompleteAdventureCmd, "meta_sim_commands.DEBUG_complete_adventure", AdventureRef, MarkCompleteSeen)
void DEBUG_CompleteAdventureCmd::Apply(MetaSimulation&) const {
    AdventureRef.Instance()->HasPlayerSeenComplete |= MarkCompleteSeen;
    AdventureRef.Instance()->Complete(true);
}

QZ_COMMAND(DEBUG_CompleteAdventurePointCmd, "meta_sim_commands.DEBUG_complete_adventure_point", AdventurePointRef,
           MarkCompleteSeen)
void DEBUG_CompleteAdventurePointCmd::Apply(MetaSimulation&) const {
    AdventurePointRef.Instance()->HasPlayerSeenComplete |= MarkCompleteSeen;
    AdventurePointRef.Instance()->Complete(true);
}

QZ_COMMAND(DEBUG_ExpireAdventureCmd, "meta_sim_commands.DEBUG_expire_adventure", AdventureRef)
void DEBUG_ExpireAdventureCmd::Apply(MetaSimulation&) const { AdventureRef.Instance()->Expire(); }

QZ_COMMAND(DEBUG_CompleteCampaignCmd, "meta_sim_commands.DEBUG_complete_campaign")
void DEBUG_CompleteCampaignCmd::Apply(MetaSimulation&) const {
    QzLogger::LogWarning("Debug", "DEBUG_CompleteCampaignSimCommandHandler not yet implemented!");
}

} // namespace Brackwen::Sim::Meta::Commands
