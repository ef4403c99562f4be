#include "features/room/awards/AwardsDialog.h"
#include "features/room/awards/WalletController.h"
#include "features/room/connectivity/ZidorGameLostConnectionDialog.h"
#include "features/room/hud/BallTransitionPanel.h"
#include "features/room/hud/BallTray.h"
#include "features/room/hud/RoomControllers.h"
#include "features/room/hud/ZidorFTUEPanel.h"
#include "features/room/hud/ZidorRoomPanel.h"
#include "features/room/scene/ZidorRoomPresentation.h"
#include "features/room/scene/ZidorRoomScene.h"
#include "features/room/single/SingleZidorCard.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature RoomFeature() {
    return {.Components = {&TypeOf<ZidorRoomScene>(),
                           &TypeOf<ZidorCardRootGroup>(),
                           &TypeOf<ZidorCard>(),
                           &TypeOf<ZidorSpace>(),
                           &TypeOf<ZidorDaub>(),
                           &TypeOf<ZidorDaub_OmetOrb>(),
                           &TypeOf<ZidorDaub_GongOrb>(),
                           &TypeOf<ZidorPowerup>(),
                           &TypeOf<ZidorRoomPanel>(),
                           &TypeOf<OpponentZidorCallSubPanel>(),
                           &TypeOf<BallTemplateManager>(),
                           &TypeOf<BallTemplate>(),
                           &TypeOf<BallTransitionPanel>(),
                           &TypeOf<ZidorFTUEPanel>(),
                           &TypeOf<ZidorFTUETarget>(),
                           &TypeOf<ZidorGameLostConnectionDialog>(),
                           &TypeOf<JackpotFlyOffController>(),
                           &TypeOf<VuzeDodaruzAnimationController>(),
                           &TypeOf<BetBarModifierController>(),
                           &TypeOf<ZidorRoomGlobalPowerupsItem>(),
                           &TypeOf<BowstringController>(),
                           &TypeOf<AwardsDialog>(),
                           &TypeOf<WalletController>(),
                           &TypeOf<SingleZidorCard>(),
                           &TypeOf<SingleRoomImageItem>(),
                           &TypeOf<SingleRoomRequiredItem>(),
                           &TypeOf<SingleRoomZidorVfxController>()},
            .Install = [](Container& services) {
                services.AddSingle<ZidorRoomPresentation>();
                services.AddSingle<ZidorGameConnectivityUtil, IZidorGameConnectivityDialogs>();
            }};
}

} // namespace Brackwen::Client
