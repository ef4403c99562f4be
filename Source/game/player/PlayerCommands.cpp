#include "game/player/PlayerCommands.h"

#include "game/MetaSimulation.h"
#include "game/player/Player.h"

namespace Brackwen::Sim::Meta::Commands {

COMMAND(SetPlayerNameCmd, "meta_sim_commands.set_player_name", Name)
void SetPlayerNameCmd::Apply(MetaSimulation& sim) const {
    sim.Player()->SetName(Name);
    sim.Player()->NameReservationExpired = false;
}

COMMAND(SetPlayerPortraitCmd, "meta_sim_commands.set_player_portrait", PortraitProtoID, BadgeProtoID, FrameProtoID,
        HasBadgeSet)
void SetPlayerPortraitCmd::Apply(MetaSimulation& sim) const {
    PlayerPortrait portrait;
    portrait.PortraitKey = PortraitProtoID;
    portrait.BadgeKey = BadgeProtoID;
    portrait.FrameKey = FrameProtoID;
    portrait.BadgeSet = HasBadgeSet;
    sim.Player()->SetPortraitOptions(portrait);
}

COMMAND(SetPlayerTitleCmd, "meta_sim_commands.set_player_title", PreTitleRef, PostTitleRef)
void SetPlayerTitleCmd::Apply(MetaSimulation& sim) const { sim.Player()->SetTitle(PreTitleRef, PostTitleRef); }

COMMAND(SeenPortraitOptionUnlockCmd, "meta_sim_commands.seen_portrait_option_unlock", ProtoID)
void SeenPortraitOptionUnlockCmd::Apply(MetaSimulation& sim) const { sim.PortraitItems()->MarkAsSeen(ProtoID); }

COMMAND(SeenAllPortraitOptionsUnlockCmd, "meta_sim_commands.seen_all_portrait_options_unlock", Type)
void SeenAllPortraitOptionsUnlockCmd::Apply(MetaSimulation& sim) const { sim.PortraitItems()->MarkAllAsSeen(Type); }

} // namespace Brackwen::Sim::Meta::Commands
