#include "BrackwenSim/meta/player/PlayerCommands.h"

#include "BrackwenSim/meta/commands/DescribeCommand.h"

namespace Brackwen::Sim {

SIM_COMMAND(SetPlayerNameCmd, Name)
SIM_COMMAND(SetPlayerPortraitCmd, PortraitProtoID, BadgeProtoID, FrameProtoID, HasBadgeSet)
SIM_COMMAND(SetPlayerTitleCmd, PreTitleRef, PostTitleRef)

void SetPlayerNameSimCommandHandler::ApplySimConsequences(Context& context) {
    const Ref<Player> player = context.Sim()->Player();
    player->SetName(context.Command->Name);
    player->NameReservationExpired = false;
}

void SetPlayerPortraitSimCommandHandler::ApplySimConsequences(Context& context) {
    const SetPlayerPortraitCmd& command = *context.Command;
    PlayerPortrait portrait;
    portrait.PortraitKey = command.PortraitProtoID;
    portrait.BadgeKey = command.BadgeProtoID;
    portrait.FrameKey = command.FrameProtoID;
    portrait.BadgeSet = command.HasBadgeSet;
    context.Sim()->Player()->SetPortraitOptions(portrait);
}

void SetPlayerTitleCommandHandler::ApplySimConsequences(Context& context) {
    context.Sim()->Player()->SetTitle(context.Command->PreTitleRef, context.Command->PostTitleRef);
}

} // namespace Brackwen::Sim
