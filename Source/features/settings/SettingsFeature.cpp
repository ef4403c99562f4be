#include "features/feedback/FeedbackDialog.h"
#include "features/settings/SettingsDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature SettingsFeature() { return {.Components = {&TypeOf<SettingsDialog>(), &TypeOf<FeedbackDialog>()}}; }

} // namespace Brackwen::Client
