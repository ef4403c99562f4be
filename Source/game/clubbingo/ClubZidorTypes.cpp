#include "game/clubbingo/ClubZidorTypes.h"

#include "game/MetaSimulation.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubbingo/ProtoClubZidor.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterClubZidorTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoClubZidor>(), &TypeOf<ProtoClubZidorTierRewards>(),
                     &TypeOf<ProtoClubZidorMailTemplate>(), &TypeOf<ClubRewardLootContext>(),
                     &TypeOf<ClubZidorUpdateSharedDataOpCmd>(), &TypeOf<NewClubZidorBallAllocatedEvent>(),
                     &TypeOf<ClubZidorGenerateZidorCardEvent>(), &TypeOf<ClubZidorNotifyBlackOutEvent>()});
    SimCommandHandlers::Register(
        {&TypeOf<ClubZidorAwardNewBallCmd>(), &TypeOf<ClubZidorCallBallCmd>(), &TypeOf<ClubZidorFetchSharedDataCmd>(),
         &TypeOf<ClubZidorGenerateNewCardCmd>(), &TypeOf<ClubZidorGrantResourceLootCmd>(),
         &TypeOf<ClubZidorGrantWeeklyRewardsCmd>(), &TypeOf<ClubZidorUpdateSharedDocCmd>(),
         &TypeOf<DEBUG_GiveClubZidorBallCmd>(), &TypeOf<DEBUG_GiveTenClubZidorBallsCmd>(),
         &TypeOf<DEBUG_GiveClubZidorBallsForBlackoutCmd>(), &TypeOf<DEBUG_ClubZidorClubmateCallBallsCmd>()});
}

void RegisterClubZidorViews(SharedValueViewResolver& views) {
    views.RegisterView<ClubZidorSharedView>(MetaSharedKeys::ClubZidor);
}

} // namespace Brackwen::Sim
