#include "client/ui/DataProvidingInstaller.h"

#include "client/binding/BinderTypes.h"
#include "client/binding/DataProvidingService.h"
#include "client/binding/RelativeBindingContainer.h"
#include "client/features/MetaScreens.h"
#include "client/features/minigames/MinigameTypes.h"
#include "client/features/room/RoomScreenTypes.h"
#include "client/ui/ComponentTypes.h"
#include "client/ui/TweenTransform.h"
#include "client/ui/effects/FlyoffManager.h"
#include "client/ui/effects/LootVomitTarget.h"
#include "client/ui/messages/GenericMessageBox.h"
#include "client/ui/panels/PanelSoundPlayer.h"
#include "client/ui/root/EventSystemManager.h"
#include "client/ui/root/UIManager.h"
#include "client/ui/toasts/ToasterManager.h"
#include "client/ui/transitions/DialogTransitionFade.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void InstallDataProviding(Container& container) {
    container.AddSingle<BrackwenPanelProvider, IPanelProvider>();
    container.AddSingle<BrackwenStackedPanelProvider, IStackedPanelProvider>();
    container.AddSingle<BrackwenSceneProvider, ISceneProvider>();
    container.AddSingle<UILayerManager>();
    container.AddSingle<BrackwenPanelManager>();
    container.AddSingle<BrackwenStackPanelManager>();
    container.AddSingle<DataProvidingService, IDataProvidingService>();
    container.AddSingle<UIActionRegistry, IUIActionRegistry>();
    container.AddSingle<ToasterManager>();
}

void InstallScreenEffects(Container& container, const SceneObject& root) {
    if (auto* flyoffs = root.GetBelow<FlyoffManager>()) container.AddInstance<FlyoffManager, IFlyoffs>(RefTo(flyoffs));
    if (auto* rewards = root.GetBelow<LootVomitProvider>()) container.AddInstance(RefTo(rewards));
}

void RegisterClientUITypes() {
    RegisterUIComponentTypes();
    Types::Register({&TypeOf<RelativeBindingContainer>(), &TypeOf<TransitionManager>(),
                     &TypeOf<DialogTransitionOffsetter>(), &TypeOf<UILayer>(), &TypeOf<BrackwenScrim>(),
                     &TypeOf<BrackwenScrimProvider>(), &TypeOf<BrackwenPanel>(), &TypeOf<BrackwenStackedPanel>(),
                     &TypeOf<GenericMessageBox>(), &TypeOf<PanelSoundPlayer>(), &TypeOf<TweenTransform>(),
                     &TypeOf<UIManager>(), &TypeOf<EventSystemManager>(), &TypeOf<DialogTransitionFade>()});
    Types::Register({&TypeOf<FlyoffManager>(), &TypeOf<FlyoffSource>(), &TypeOf<GenericFlyoff>(),
                     &TypeOf<LootVomitProvider>(), &TypeOf<LootVomitTarget>(), &TypeOf<LootVomitEffectTemplates>(),
                     &TypeOf<LootVomitCurve>(), &TypeOf<LootVomitLinear>(), &TypeOf<LootVomitPowerupEnergy>()});
    RegisterBinderTypes();
    RegisterRoomScreenTypes();
    RegisterMetaScreenTypes();
    RegisterMinigameTypes();
}

} // namespace Brackwen::Client
