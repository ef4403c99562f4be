#include "game/liveevents/EventCommands.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/mail/Mailbox.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(SeenScheduledEventsStartCmd, "meta_sim_commands.seen_scheduled_events_start")
void SeenScheduledEventsStartCmd::Apply(MetaSimulation& sim) const {
    sim.EventScheduler()->ClearUnseenActivatedEvents();
}
QZ_COMMAND(SeenScheduledEventsEndCmd, "meta_sim_commands.seen_scheduled_events_end")
void SeenScheduledEventsEndCmd::Apply(MetaSimulation& sim) const {
    sim.EventScheduler()->ClearUnseenDeactivatedEvents();
}

QZ_COMMAND(SeenBoostInfoPageCmd, "meta_sim_commands.seen_boost_info_page")
void SeenBoostInfoPageCmd::Apply(MetaSimulation& sim) const {
    for (const auto& [id, event] : sim.EventScheduler()->Events())
        if (event->IsActive() && event->Proto() && event->Proto()->Boosted)
            event->MarkSeenBoostInfoPage(sim.Now().ToDateTime());
}

QZ_COMMAND(SeenTownCmd, "meta_sim_commands.seen_town")
void SeenTownCmd::Apply(MetaSimulation& sim) const {
    if (std::exchange(sim.HasSeenTown, true)) return;
    const auto welcome =
        sim.ProtoResolver()->GetOrDefaultByID<ProtoSystemMailTemplate>(HardCodedProtoIDs::SystemMail::NewPlayerWelcome);
    if (welcome)
        sim.Mailbox().SendSystemMailMessage(sim, welcome,
                                            {{"source_sink_01", "mail"},
                                             {"source_sink_02", "new_user"},
                                             {"source_sink_name", "new_user"},
                                             {"source_sink_instance", -1}});
}

} // namespace Brackwen::Sim::Meta::Commands
