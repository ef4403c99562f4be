#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature AccountFeature() { return {.Components = {&TypeOf<InitSocialMessageBoxPanel>()}}; }

} // namespace Brackwen::Client
