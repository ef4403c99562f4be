#include "game/player/SocialMediaData.h"

#include "game/MetaSimulation.h"
#include "game/player/Player.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(CapturePlayerSocialMediaDataEvent, ProviderName, ProviderId, QZID, FirstName, LastName, EMail, PlayerAction)

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(CapturePlayerSocialMediaDataCmd, "meta_sim_commands.capture_player_social_media_data", ProviderName,
           ProviderId, FirstName, LastName, EMail, PlayerAction)
void CapturePlayerSocialMediaDataCmd::Apply(MetaSimulation& sim) const {
    sim.Publish(CapturePlayerSocialMediaDataEvent{ProviderName, ProviderId, sim.Player()->QzID(), FirstName, LastName,
                                                  EMail, PlayerAction});
}

} // namespace Brackwen::Sim::Meta::Commands
