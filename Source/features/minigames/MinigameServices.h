#pragma once
// What the minigames ask of other parts of the client. Each is a service of the container; where there is none, the
// minigames do without.
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

// Shows the reels of slot machines. It asks a SlotsGameApiContract for everything that isn't its own.
class ISlotsEngine {
public:
    virtual ~ISlotsEngine() = default;
    virtual void StartSlots(const std::string& gameID) = 0;
    virtual void StopSlots() = 0;
};

// Shows what the player has won. When he closes that, "simple_rewards_close" is triggered.
class IRewardsDialogs {
public:
    virtual ~IRewardsDialogs() = default;
    virtual void ShowRewards(const Ref<SimpleRewardsIntent>& intent) = 0;
};

} // namespace Brackwen::Client
