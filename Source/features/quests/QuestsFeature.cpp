#include "features/quests/QuestsPanel.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature QuestsFeature() { return {.Components = {&TypeOf<QuestsPanel>()}}; }

} // namespace Brackwen::Client
