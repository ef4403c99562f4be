#include "game/MetaTypes.h"

#include "game/commands/SimCommandHandlers.h"
#include "game/loot/providers/LootStore.h"
#include "game/loot/providers/TimedLootProvider.h"
#include "game/loyalty/ProtoVIP.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/OneTimeRewards.h"
#include "game/rewards/RewardedVideo.h"
#include "game/rewards/TimeBonus.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

void RegisterRewardTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoAdMonetizationRewardedVideoConfig>(), &TypeOf<ProtoDailyRewardConfig>(),
                     &TypeOf<ProtoDailyStreakBonus>(), &TypeOf<ProtoFacebookLoginReward>(), &TypeOf<ProtoLootHandler>(),
                     &TypeOf<ProtoLootProvider>(), &TypeOf<ProtoLootStore>(),
                     &TypeOf<ProtoNotificationSystemSettings>(), &TypeOf<ProtoTimeBonusConfig>(), &TypeOf<ProtoVIP>()});
    // Types that are serialized through references to their base class.
    Types::Register("BrackwenSim",
                    {&TypeOf<LootStore>(), &TypeOf<RandomLootProvider>(), &TypeOf<Meta::SingleResourceLootProvider>()});
    SimCommandHandlers::Register({&TypeOf<AdMonetizationRewardedVideoClaimCmd>(), &TypeOf<ClaimDailyRewardCmd>(),
                                  &TypeOf<ClaimFacebookLoginRewardCmd>(), &TypeOf<ClaimNotificationRewardCmd>(),
                                  &TypeOf<ClaimTimeBonusCmd>(),
                                  &TypeOf<DEBUG_AdMonetizationRewardedVideoTimerResetCmd>(),
                                  &TypeOf<DEBUG_ResetClaimBonusTimerCmd>(), &TypeOf<EnableDailyRewardsCmd>()});
}

} // namespace Brackwen::Sim
