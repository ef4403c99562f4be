#include "features/tutorial/TutorialPresentation.h"

#include "features/tutorial/FTUEDisplay.h"
#include "features/tutorial/FTUEPresentation.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature TutorialFeature() {
    return {.Components = {&TypeOf<FTUETarget>(), &TypeOf<FTUEInterface>(), &TypeOf<FTUEOverlay>(),
                           &TypeOf<PointerArrow>(), &TypeOf<FTUETalkingHead>(), &TypeOf<FTUEDisplay>(),
                           &TypeOf<FTUEDragTargetController>()},
            .Install = [](Container& services) {
                services.AddInstance<FTUEManager, ITutorialTargets, ITutorialState, IBackButtonGuard>(
                    New<FTUEManager>(RefTo(&services)));
            }};
}

Ref<DeferredClient::IPresentation> MakeTutorialPresentation(Container& services) {
    return New<FTUEPresentation>(RefTo(&services), services.Resolve<FTUEManager>());
}

} // namespace Brackwen::Client
