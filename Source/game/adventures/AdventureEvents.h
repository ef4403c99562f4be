#pragma once
// The events of adventures and their points. The sender is the adventure or the point.
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Adventures {

class Adventure;
class AdventurePoint;

struct AdventureActivatedEvent { // published only if the adventure's condition is met at its start time
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureUnlockedEvent {
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureCompletedEvent {
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureExpiredEvent {
    Ref<Adventures::Adventure> Adventure;
};
struct AdventureRewardsClaimedEvent {
    Ref<Adventures::Adventure> Adventure;
    std::vector<GeneratedLoot> Loot; // what the player got
};
struct AdventurePointUnlockedEvent {
    Ref<AdventurePoint> Point;
    static void Describe(DescriptionOf<AdventurePointUnlockedEvent>& type); // for the conditions of offers
};
struct AdventurePointCompletedEvent {
    Ref<AdventurePoint> Point;
};
struct AdventurePointStarsUpdatedEvent {
    Ref<AdventurePoint> Point;
    int32_t PreviousStars = 0;
    static void Describe(DescriptionOf<AdventurePointStarsUpdatedEvent>& type);
};

} // namespace Brackwen::Sim::Adventures
