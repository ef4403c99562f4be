#include "features/loading/LoadingBar.h"
#include "features/loading/LoadingScreenLogic.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature LoadingFeature() { return {.Components = {&TypeOf<LoadingScreenLogic>(), &TypeOf<LoadingBar>()}}; }

} // namespace Brackwen::Client
