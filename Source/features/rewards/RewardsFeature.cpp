#include "features/rewards/DailyRewardDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature RewardsFeature() { return {.Components = {&TypeOf<DailyRewardDialog>()}}; }

} // namespace Brackwen::Client
