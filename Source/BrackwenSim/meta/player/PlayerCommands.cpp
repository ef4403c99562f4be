/*
 * Carries out the player's profile commands on the meta simulation. Each command is paired with a
 * small function and a content path, and RegisterPlayerCommands puts these pairs into the shared
 * handler table. Names, portraits and titles go to the player object, while seen marks go to the
 * portrait items.
 */
#include "BrackwenSim/meta/player/PlayerCommands.h"

#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/DescribeCommand.h"
#include "BrackwenSim/meta/commands/SimCommandHandlerBackedByProto.h"
#include "BrackwenSim/meta/player/Player.h"

namespace Brackwen::Sim::Meta::Commands {

// The names after each command are its fields; one that is added to a class in the header belongs
// in this list too.
SIM_COMMAND(SetPlayerNameCmd, Name)
SIM_COMMAND(SetPlayerPortraitCmd, PortraitProtoID, BadgeProtoID, FrameProtoID, HasBadgeSet)
SIM_COMMAND(SetPlayerTitleCmd, PreTitleRef, PostTitleRef)
SIM_COMMAND(SeenPortraitOptionUnlockCmd, ProtoID)
SIM_COMMAND(SeenAllPortraitOptionsUnlockCmd, Type)

static void SetName(MetaSimulation& sim, const SetPlayerNameCmd& command) {
    sim.Player()->SetName(command.Name);
    // Cleared after the name is set, so that the flag stays as it was if SetName throws.
    sim.Player()->NameReservationExpired = false;
}

static void SetPortrait(MetaSimulation& sim, const SetPlayerPortraitCmd& command) {
    // Built anew and not from the player's present portrait, so nothing of the old choice is
    // merged in.
    PlayerPortrait portrait;
    portrait.PortraitKey = command.PortraitProtoID;
    portrait.BadgeKey = command.BadgeProtoID;
    portrait.FrameKey = command.FrameProtoID;
    portrait.BadgeSet = command.HasBadgeSet;
    sim.Player()->SetPortraitOptions(portrait);
}

static void SetTitle(MetaSimulation& sim, const SetPlayerTitleCmd& command) {
    // Both references are handed over together, an unset one included.
    sim.Player()->SetTitle(command.PreTitleRef, command.PostTitleRef);
}

static void SeePortraitOption(MetaSimulation& sim, const SeenPortraitOptionUnlockCmd& command) {
    sim.PortraitItems()->MarkAsSeen(command.ProtoID);
}

static void SeeAllPortraitOptions(MetaSimulation& sim, const SeenAllPortraitOptionsUnlockCmd& command) {
    sim.PortraitItems()->MarkAllAsSeen(command.Type);
}

void RegisterPlayerCommands() {
    SimCommandHandlers::Register(
        {HandledBy("meta_sim_commands.set_player_name", &SetName),
         HandledBy("meta_sim_commands.set_player_portrait", &SetPortrait),
         HandledBy("meta_sim_commands.set_player_title", &SetTitle),
         HandledBy("meta_sim_commands.seen_portrait_option_unlock", &SeePortraitOption),
         HandledBy("meta_sim_commands.seen_all_portrait_options_unlock", &SeeAllPortraitOptions)});
}

} // namespace Brackwen::Sim::Meta::Commands
