#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/player/FriendsList.h"
#include "game/player/PlayerCommands.h"
#include "game/player/PortraitItems.h"
#include "game/player/ProtoPlayer.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterPlayerTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoPlayer>(), &TypeOf<ProtoPlayerTitleOption>(),
                                    &TypeOf<ProtoPortraitOption>(), &TypeOf<PortraitItem>()});
    SimCommandHandlers::Register({&TypeOf<SeenAllPortraitOptionsUnlockCmd>(), &TypeOf<SeenPortraitOptionUnlockCmd>(),
                                  &TypeOf<SeenPlayerLevelUpCmd>(), &TypeOf<NavBarUnlockCmd>(),
                                  &TypeOf<SetPlayerNameCmd>(), &TypeOf<SetPlayerPortraitCmd>(),
                                  &TypeOf<SetPlayerTitleCmd>(), &TypeOf<SetAppReviewStateCmd>(),
                                  &TypeOf<FriendsListReceivedCmd>(), &TypeOf<DEBUG_GainPlayerLevelCmd>()});
}

} // namespace Brackwen::Sim
