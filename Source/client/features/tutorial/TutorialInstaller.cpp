#include "client/features/tutorial/TutorialInstaller.h"

#include "client/features/tutorial/FTUEDisplay.h"
#include "client/features/tutorial/FTUEPresentation.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterTutorialTypes() {
    Types::Register({&TypeOf<FTUETarget>(), &TypeOf<FTUEInterface>(), &TypeOf<FTUEOverlay>(), &TypeOf<PointerArrow>(),
                     &TypeOf<FTUETalkingHead>(), &TypeOf<FTUEDisplay>(), &TypeOf<FTUEDragTargetController>()});
}

void InstallTutorial(Container& services) {
    services.AddInstance<FTUEManager, ITutorialTargets, ITutorialState, IBackButtonGuard>(
        New<FTUEManager>(RefTo(&services)));
}

Ref<DeferredClient::IPresentation> MakeTutorialPresentation(Container& services) {
    return New<FTUEPresentation>(RefTo(&services), services.Resolve<FTUEManager>());
}

} // namespace Brackwen::Client
