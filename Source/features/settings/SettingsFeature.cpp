#include "features/settings/SettingsDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature SettingsFeature() { return {.Components = {&TypeOf<SettingsDialog>()}}; }

} // namespace Brackwen::Client
