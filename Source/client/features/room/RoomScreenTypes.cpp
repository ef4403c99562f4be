#include "client/features/room/RoomScreenTypes.h"

#include "client/features/room/awards/AwardsDialog.h"
#include "client/features/room/awards/WalletController.h"
#include "client/features/room/connectivity/ZidorGameLostConnectionDialog.h"
#include "client/features/room/hud/BallTransitionPanel.h"
#include "client/features/room/hud/BallTray.h"
#include "client/features/room/hud/RoomControllers.h"
#include "client/features/room/hud/ZidorFTUEPanel.h"
#include "client/features/room/hud/ZidorRoomPanel.h"
#include "client/features/room/scene/ZidorRoomPresentation.h"
#include "client/features/room/scene/ZidorRoomScene.h"
#include "client/features/room/single/SingleZidorCard.h"
#include "core/injection/Container.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

template<class... T> static void Register() { Types::Register({&TypeOf<T>()...}); }

void RegisterRoomScreenTypes() {
    Register<ZidorRoomScene, ZidorCardRootGroup, ZidorCard, ZidorSpace, ZidorDaub, ZidorDaub_OmetOrb, ZidorDaub_GongOrb,
             ZidorPowerup>();
    Register<ZidorRoomPanel, OpponentZidorCallSubPanel, BallTemplateManager, BallTemplate, BallTransitionPanel,
             ZidorFTUEPanel, ZidorFTUETarget, ZidorGameLostConnectionDialog>();
    Register<JackpotFlyOffController, VuzeDodaruzAnimationController, BetBarModifierController,
             ZidorRoomGlobalPowerupsItem, BowstringController>();
    Register<AwardsDialog, WalletController>();
    Register<SingleZidorCard, SingleRoomImageItem, SingleRoomRequiredItem, SingleRoomZidorVfxController>();
}

void InstallRoomScreens(Container& container) {
    container.AddSingle<ZidorRoomPresentation>();
    container.AddSingle<ZidorGameConnectivityUtil, IZidorGameConnectivityDialogs>();
}

} // namespace Brackwen::Client
